import { computed, inject, signal } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { playersOfDivisions, rankLeague } from '../../../domain/standings/league-ranking.rules';
import { getClubBrandAssetUrl } from '../../../shared/league-topbar/league-topbar.rules';
import type { StandingViewRow } from '../division-table.rules';
import { getLeagueRankingMemberDisplayName, rankingWindow } from './ranking-rows.rules';
import type { LeagueTopic } from '../league.topic';
import type { PlayersTopic } from '../players.topic';

export type LeagueRankingTopic = ReturnType<typeof leagueRankingTopic>;

/** Every active player of the league in one list, from the first division down. */
export function leagueRankingTopic(league: LeagueTopic, players: PlayersTopic) {
  const { selectedLeague, allDivisions, texts } = league;
  const memberships = inject(DivisionMembershipService);
  const modalOpen = signal(false);

  const allLeagueRankingRows = computed((): readonly StandingViewRow[] => {
    const isEnabled = selectedLeague()?.structureSettings.tableRankingSettings.leagueRanking.enabled;
    // Each division that comes moves everybody below it and all points.
    if (!isEnabled || !allDivisions().every(({ id }) => league.isDivisionRead(id))) return [];
    const everybody = playersOfDivisions(allDivisions(), memberships.getMembersForDivision);
    return rankLeague(everybody).map(({ player: member, ranking: rank, points }) => {
      const { divisionId, displayName } = member;
      const playerId = member.userId || member.id;
      return {
        playerId,
        playerName: displayName,
        displayName: getLeagueRankingMemberDisplayName(member, texts().playerColumnLabel),
        ...players.getPlayerFace(divisionId, playerId, displayName),
        rank,
        gamesPlayed: 0,
        matchWins: 0,
        matchLosses: 0,
        penalties: 0,
        gameDiff: 0,
        totalPoints: points,
        pointDiffLabel: '0',
        pointDiffTone: 'neutral',
        leads: rank === 1,
        movementTone: rank === 1 ? 'leader' : 'neutral',
        isCurrentUser: players.isStandingRowCurrentUser(divisionId, playerId, displayName),
      };
    });
  });

  return {
    modalOpen: modalOpen.asReadonly(),
    allLeagueRankingRows,
    overallRankingRows: computed(() => rankingWindow(allLeagueRankingRows())),
    getLeagueRankingTitle: computed(() =>
      [texts().generalRankingTitle, selectedLeague()?.name.trim()].filter(Boolean).join(' · '),
    ),
    getLeagueRankingInitials: computed(() => initialsOf(selectedLeague()?.name || texts().pageTitle, 'P')),
    getLeagueRankingLogoUrl: computed(
      () => getClubBrandAssetUrl(selectedLeague()) || selectedLeague()?.logoUrl?.trim() || '',
    ),
    openLeagueRankingModal: () => modalOpen.set(true),
    closeLeagueRankingModal: () => modalOpen.set(false),
  };
}
