import { computed, inject, signal, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { ClubContextService, type ContextClub } from '../../core/selection/club-context.service';
import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { buildGroups, optionsOf, type LeaguePickerOption, type OpenContext } from './league-topbar.rules';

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
export function leaguePickerTopic(context: Signal<OpenContext>, leagueChanged: (change: LeagueTopbarChange) => void) {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const leagueData = inject(LeagueDataSyncService);
  const router = inject(Router);

  const open = signal(false);
  const groups = computed(() => buildGroups(context()));
  const options = computed(() => optionsOf(groups()));
  const canSwitchLeague = computed(() => options().length > 1);

  const closePicker = () => open.set(false);

  function togglePicker(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    open.set(!open() && canSwitchLeague());
  }

  /** Removes the club of a mail's link from the address. Otherwise, a reload would return to that club. */
  function forgetLinkedClub(): void {
    if (router.parseUrl(router.url).queryParamMap.has('clubId'))
      void router.navigate([], { queryParams: {}, replaceUrl: true });
  }

  async function selectOption(option: LeaguePickerOption): Promise<void> {
    closePicker();
    if (option.active) return;
    forgetLinkedClub();
    const before = {
      previousLeagueId: leagues.selectedLeague()?.id ?? '',
      previousClubId: clubs.selectedClub()?.id ?? '',
    };
    const { club } = option;
    if (option.kind === 'club') {
      if (clubs.selectClub(club)) leagueChanged({ ...before, club, league: null });
      return;
    }
    const { league } = option;
    leagues.selectLeague(league);
    leagueChanged({ ...before, club, league });
    try {
      await leagueData.ensureLeagueFresh(league.id);
    } catch (error) {
      console.error('Failed to refresh selected league from topbar.', error);
    }
  }

  return { open, groups, canSwitchLeague, closePicker, togglePicker, selectOption };
}
