import { computed, inject, signal } from '@angular/core';

import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { listedName, toldApart } from '../../../core/names/alike-names.rules';
import { leagueInitials } from '../../../core/names/initials';
import { personIdOf } from '../../../core/names/person-id.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { playersOfDivisions, rankLeague } from '../../../domain/standings/league-ranking.rules';
import { getClubBrandAssetUrl } from '../../../shared/league-topbar/league-topbar.rules';
import type { StandingViewRow } from '../division-table.rules';
import { getLeagueRankingMemberDisplayName, rankingWindow } from './ranking-rows.rules';
import type { LeagueTopic } from '../league.topic';
import type { PlayersTopic } from '../players.topic';

export type LeagueRankingTopic = ReturnType<typeof leagueRankingTopic>;

/** Ranks all active players of the league, from the first division down. */
export function leagueRankingTopic(league: LeagueTopic, players: PlayersTopic) {
  const { selectedLeague, allDivisions, texts } = league;
  const memberships = inject(DivisionMembershipService);
  const modalOpen = signal(false);

  const allLeagueRankingRows = computed((): readonly StandingViewRow[] => {
    const isEnabled = selectedLeague()?.structureSettings.tableRankingSettings.leagueRanking.enabled;
    // Wait for all divisions: each one changes the points of the others and the ranks below it.
    if (!isEnabled || !allDivisions().every(({ id }) => league.isDivisionRead(id))) return [];
    const ranked = playersOfDivisions(allDivisions(), memberships.getMembersForDivision);
    const nameOf = (member: DivisionMember) => getLeagueRankingMemberDisplayName(member, texts().playerColumnLabel);
    const divisionOf = new Map(allDivisions().map((division) => [division.id, league.nameOf(division)]));
    const called = toldApart(
      ranked.map((member) => ({ ...listedName(member, divisionOf.get(member.divisionId)), called: nameOf(member) })),
    );
    const nameIn = new Map(ranked.map((member, place) => [member, called[place]!]));
    return rankLeague(ranked).map(({ player: member, ranking: rank, points }) => {
      const playerId = personIdOf(member);
      return {
        playerId,
        playerName: member.displayName,
        displayName: nameIn.get(member) ?? nameOf(member),
        ...players.getPlayerFace(playerId),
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
    getLeagueRankingInitials: computed(() => leagueInitials(selectedLeague()?.name || texts().pageTitle)),
    getLeagueRankingLogoUrl: computed(
      () => getClubBrandAssetUrl(selectedLeague()) || selectedLeague()?.logoUrl?.trim() || '',
    ),
    openLeagueRankingModal: () => modalOpen.set(true),
    closeLeagueRankingModal: () => modalOpen.set(false),
  };
}
