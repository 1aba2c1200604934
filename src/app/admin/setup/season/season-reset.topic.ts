import { computed, inject, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League, LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { translateNumberedNames } from '../../../core/language/competition-label.rules';
import { nowText } from '../../../core/tools/time';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { getDivisionChannelId } from '../../../domain/chat/channels/channel.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { FriendlyMatchService } from '../../../domain/friendly-matches/friendly-match.service';
import { MatchResultFlowService } from '../../../domain/matches/match-result-flow.service';
import { MatchService } from '../../../domain/matches/match.service';
import { returnsWithReset } from '../../../domain/season-changes/season-roster.rules';
import { StandingsService } from '../../../domain/standings/standings.service';
import { refusalText } from '../../shared/refusal-text';
import { areDivisionsComplete } from '../leagues/league-row.rules';
import type { LeagueRowsTopic } from '../leagues/league-rows.topic';
import { gamesCancelled, playersReturn, setupRefusals } from '../setup.texts';
import { seasonTexts } from './season.texts';

/** Whether the user has typed the word that confirms the action. Ignores case and surrounding spaces. */
export const isConfirmedBy = (word: string, typed: string): boolean => typed.trim().toUpperCase() === word;

/** Resets a season to the state before its calendar. Keeps its divisions and players. */
export function seasonResetTopic(rows: LeagueRowsTopic) {
  const leagues = inject(LeagueContextService);
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);
  const matches = inject(MatchService);
  const friendlyMatches = inject(FriendlyMatchService);
  const results = inject(MatchResultFlowService);
  const standings = inject(StandingsService);
  const data = injectDataService();
  const { language } = inject(AppLanguageService);
  const texts = () => seasonTexts[language()];

  const leagueId = signal<string | null>(null);
  const typed = signal('');
  const error = signal<string | null>(null);
  const { busy: saving, run } = oneAtATime(error);
  const pendingResetSeasonItem = computed(() => rows.itemOfLeague(leagueId()));
  const divisionIds = computed(() =>
    divisions.getDivisionsForSeason(pendingResetSeasonItem()?.activeSeason?.id ?? '').map(({ id }) => id),
  );
  /** Names the players who had left their division during the season, and return with the reset. */
  const returning = computed((): string => {
    const players = divisionIds().flatMap((id) => members.getMembersForDivision(id).filter(returnsWithReset));
    const names = new Intl.ListFormat(language()).format(players.map(({ displayName }) => displayName));
    return names && playersReturn[language()](names);
  });
  /** Says how many friendly matches are cancelled with the channels of the divisions. */
  const cancelled = computed((): string => {
    const id = leagueId() ?? '';
    const channelIds = divisionIds().map((divisionId) => getDivisionChannelId(id, divisionId));
    const { length } = friendlyMatches.getMatchesOnlyIn(id, channelIds);
    return length > 0 ? gamesCancelled[language()](length) : '';
  });
  const isConfirmed = computed(() => isConfirmedBy('REPOR', typed()));

  function explained(failure: unknown): string {
    console.error('Failed to reset season competition data:', failure);
    return refusalText(failure, { ...setupRefusals[language()], other: texts().notReset });
  }

  function open(id: string | null): void {
    leagueId.set(id);
    typed.set('');
    error.set(null);
  }

  async function confirmResetSeason(): Promise<void> {
    const item = pendingResetSeasonItem();
    const season = item?.activeSeason;
    if (!season || saving()) return;
    if (!isConfirmed()) return error.set(texts().resetOpen);
    rows.showResult();
    await run(async (isHere) => {
      const seasonDivisions = untracked(() => divisions.getDivisionsForSeason(season.id));
      const played = untracked(() => seasonDivisions.flatMap(({ id }) => matches.getMatchesForDivision(id)));
      const isComplete = areDivisionsComplete(
        seasonDivisions.map((division) => ({ division, members: members.getMembersForDivision(division.id) })),
      );
      const incomplete = item.playerCount > 0 ? 'players_imported' : 'setup_required';
      const setupStatus: LeagueSetupStatus = isComplete ? 'divisions_ready' : incomplete;
      const setupUpdatedAt = nowText();
      await (
        await data()
      ).resetSeasonCompetitionData({
        leagueId: item.league.id,
        seasonId: season.id,
        setupStatus,
        setupUpdatedAt,
      });

      for (const { id } of played) results.clearOverride(id);
      for (const { id } of seasonDivisions) standings.clearDivisionPenaltyState(id);
      if (isHere()) leagues.selectLeague(item.league);
      open(null);
      rows.showResult({
        message: texts().reset(translateNumberedNames(season.name, language())),
      });
    }, explained);
  }

  return {
    pendingResetSeasonItem,
    consequences: computed(() => [returning(), cancelled()].filter(Boolean).join(' ')),
    typed,
    isConfirmed,
    resetSeasonSaving: saving,
    resetSeasonError: error.asReadonly(),
    requestResetSeasonForLeague: (league: League) => {
      if (!rows.itemOfLeague(league.id)?.activeSeason) return;
      friendlyMatches.ensureLeagueSubscription(league.id);
      open(league.id);
    },
    cancelResetSeason: () => open(null),
    confirmResetSeason,
  };
}
