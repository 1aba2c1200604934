import { computed, inject, signal, type Signal } from '@angular/core';

import { ClubContextService, type ContextClub } from '../../core/selection/club-context.service';
import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { injectLeagueLists } from '../../core/start/league-lists';
import { SupportSessionService } from '../../core/session/support-session.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { buildGroups, optionsOf, type LeaguePickerOption, type OpenContext } from './league-topbar.rules';
import type { LeagueTopbarTexts } from './league-topbar.texts';

/** A completed change of the league or club. The ids are empty if nothing was selected before. */
export interface LeagueTopbarChange {
  readonly previousLeagueId: string;
  readonly previousClubId: string;
  readonly club: ContextClub;
  /** The new league. Null if the club has no leagues. */
  readonly league: League | null;
}

export type LeaguePickerTopic = ReturnType<typeof leaguePickerTopic>;

/** Switches to another league or club that the user can currently open. */
export function leaguePickerTopic(
  context: Signal<OpenContext>,
  texts: Signal<LeagueTopbarTexts>,
  leagueChanged: (change: LeagueTopbarChange) => void,
) {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);
  const leagueData = inject(LeagueDataSyncService);
  const listAnew = injectLeagueLists();

  const open = signal(false);
  const loading = signal(false);
  const notice = signal<string | null>(null);
  const groups = computed(() => buildGroups(context()));
  const options = computed(() => optionsOf(groups()));
  const canSwitchLeague = computed(() => options().length > 1);

  function closePicker(): void {
    open.set(false);
    notice.set(null);
  }

  async function togglePicker(event: Event): Promise<void> {
    event.preventDefault();
    event.stopPropagation();
    if (open() || !canSwitchLeague()) {
      closePicker();
      return;
    }
    open.set(true);
    loading.set(true);
    notice.set(null);
    try {
      await listAnew().catch((error: unknown) =>
        console.error('Failed to refresh clubs and leagues for topbar picker.', error),
      );
      if (!canSwitchLeague()) notice.set(texts().noOtherOptions);
    } catch (error) {
      console.error('Failed to refresh league picker access.', error);
      notice.set(texts().reloadFailed);
    } finally {
      loading.set(false);
    }
  }

  async function selectOption(option: LeaguePickerOption): Promise<void> {
    closePicker();
    if (option.active) return;
    const before = {
      previousLeagueId: leagues.selectedLeague()?.id ?? '',
      previousClubId: clubs.selectedClub()?.id ?? '',
    };
    const { club } = option;
    const clubSelected = support.active() ? clubs.selectClubForPlatformSupport(club.id) : clubs.selectClub(club);
    if (option.kind === 'club') {
      if (!clubSelected) return;
      leagues.clearSelectedLeague();
      leagueChanged({ ...before, club, league: null });
      return;
    }
    const { league } = option;
    if (support.active()) leagues.selectLeagueForPlatformSupport(league);
    else leagues.selectLeague(league);
    leagueChanged({ ...before, club, league });
    try {
      await leagueData.ensureLeagueFresh(league.id, { maxAgeMs: 180_000 });
    } catch (error) {
      console.error('Failed to refresh selected league from topbar.', error);
    }
  }

  return { open, loading, notice, groups, canSwitchLeague, closePicker, togglePicker, selectOption };
}
