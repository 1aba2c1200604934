import { computed, inject, linkedSignal } from '@angular/core';

import { personIdOf } from '../../core/names/person-id.rules';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { MatchService } from '../../domain/matches/match.service';
import { movementsOf, type DivisionMovements } from '../../domain/standings/movements.rules';
import { leaderOf, type StandingRow } from '../../domain/standings/standings.rules';
import { StandingsService } from '../../domain/standings/standings.service';
import {
  buildMatchRecordsByPlayer,
  formatSignedValue,
  getGameDiffTone,
  getMovementToneForRank,
  isLongTable,
  noMatches,
  shortenTable,
  type MovementTone,
  type StandingViewRow,
} from './division-table.rules';
import type { LeagueTopic } from './league.topic';
import type { PlayerFace, PlayersTopic } from './players.topic';

export interface LeaguePerformanceSummary {
  readonly positionLabel: string;
  readonly divisionName: string;
  readonly gamesPlayed: number;
  readonly matchWins: number;
  readonly matchLosses: number;
  readonly penalties: number;
  readonly totalPoints: number;
  /** Whether the matches are still loading. Without matches, all players would rank first. */
  readonly isComing: boolean;
}

interface KnownPerformance {
  readonly source: { readonly leagueId?: string };
  readonly value: LeaguePerformanceSummary | undefined;
}

export interface DivisionLeaderItem {
  readonly divisionId: string;
  readonly shortName: string;
  readonly leaderName: string;
  readonly leaderFace?: PlayerFace;
  readonly leaderPoints: number;
  readonly isCurrentDivision: boolean;
  /** Whether the table is still loading, so that the leader is unknown. */
  readonly isComing: boolean;
}

const noMovements: DivisionMovements = { isFirst: false, isLast: false, promoted: 0, relegated: 0 };

export type StandingsTopic = ReturnType<typeof standingsTopic>;

/** The tables of the divisions, their leaders, and the user's performance. */
export function standingsTopic(league: LeagueTopic, players: PlayersTopic) {
  const standings = inject(StandingsService);
  const matches = inject(MatchService);

  const movementsIn = derivedByKey((divisionId): DivisionMovements => {
    const orders = league.allDivisions().map(({ order }) => order);
    const division = league.allDivisions().find(({ id }) => id === divisionId);
    const settings = league.selectedLeague()?.structureSettings;
    return division && settings ? movementsOf(division.order, orders, settings) : noMovements;
  });

  const buildMatchRecordsByPlayerForDivision = derivedByKey((divisionId) =>
    buildMatchRecordsByPlayer(matches.getMatchesForDivision(divisionId)),
  );

  const buildDivisionStandingRows = derivedByKey((divisionId): readonly StandingViewRow[] => {
    const rows = standings.getStandingsForDivision(divisionId);
    const leader = leaderOf(rows);
    const staying = rows.filter(({ rosterRole }) => rosterRole === 'player').length;
    const toneOf = ({ rank, rosterRole }: StandingRow): MovementTone => {
      if (rosterRole === 'withdrawn') return 'left';
      const mayMove = leader && rosterRole === 'player';
      return mayMove ? getMovementToneForRank(movementsIn(divisionId), rank, staying) : 'neutral';
    };
    return rows.map((row) => {
      const { playerId, playerName, rank, penalties, gameDiff, totalPoints } = row;
      const { played, wins, losses } = buildMatchRecordsByPlayerForDivision(divisionId).get(playerId) ?? noMatches;
      return {
        playerId,
        playerName,
        displayName: players.getStandingDisplayName(divisionId, playerId, playerName),
        ...players.getPlayerFace(playerId),
        rank,
        leads: row === leader,
        gamesPlayed: played,
        matchWins: wins,
        matchLosses: losses,
        penalties,
        gameDiff,
        totalPoints,
        pointDiffLabel: formatSignedValue(gameDiff),
        pointDiffTone: getGameDiffTone(gameDiff),
        movementTone: toneOf(row),
      };
    });
  });

  const focusedDivisionStandings = computed(() => buildDivisionStandingRows(league.focusedDivision()?.id ?? ''));
  const visibleStandingRows = computed(() =>
    league.standingsExpanded() ? focusedDivisionStandings() : shortenTable(focusedDivisionStandings()),
  );
  const canToggleStandings = computed(() => isLongTable(focusedDivisionStandings()));
  const tableSettings = computed(
    () => league.selectedLeague()?.structureSettings.tableRankingSettings.classificationTable,
  );

  const ownPerformance = computed((): LeaguePerformanceSummary | undefined => {
    const [division, membership] = [league.currentDivision(), league.currentDivisionMembership()];
    if (!division || !membership) return undefined;
    const rows = buildDivisionStandingRows(division.id);
    const id = personIdOf(membership);
    const row = rows.find(({ playerId }) => playerId === id);
    const { played, wins, losses } = buildMatchRecordsByPlayerForDivision(division.id).get(id) ?? noMatches;
    return {
      positionLabel: row && rows.some(({ leads }) => leads) ? `#${row.rank}` : '—',
      divisionName: league.nameOf(division),
      gamesPlayed: played,
      matchWins: wins,
      matchLosses: losses,
      penalties: row?.penalties ?? 0,
      totalPoints: row?.totalPoints ?? 0,
      isComing: !league.isDivisionRead(division.id),
    };
  });

  /** While a new season loads, the user's division is unknown. Keeps the old numbers, to avoid a layout shift. */
  const leaguePerformance = linkedSignal({
    source: () => ({ leagueId: league.selectedLeague()?.id, own: ownPerformance(), isWaiting: league.isWaiting() }),
    computation: ({ leagueId, own, isWaiting }, previous?: KnownPerformance): LeaguePerformanceSummary | undefined => {
      if (own || !isWaiting || !previous?.value || previous.source.leagueId !== leagueId) return own;
      return { ...previous.value, isComing: true };
    },
  });

  const divisionLeaders = computed((): readonly DivisionLeaderItem[] =>
    league.allDivisions().map((division) => {
      const rows = standings.getStandingsForDivision(division.id);
      const { playerId, playerName, totalPoints } = leaderOf(rows) ?? {};
      const isKnown = playerId !== undefined && playerName !== undefined;
      return {
        divisionId: division.id,
        shortName: league.getDivisionShortName(division),
        leaderName: isKnown
          ? players.getStandingDisplayName(division.id, playerId, playerName)
          : rows.length > 0
            ? '—'
            : league.texts().noDivisionPlayersLabel,
        leaderFace: isKnown ? players.getPlayerFace(playerId) : undefined,
        leaderPoints: totalPoints ?? 0,
        isCurrentDivision: division.id === league.currentDivision()?.id,
        isComing: !league.isDivisionRead(division.id),
      };
    }),
  );

  return {
    visibleStandingRows,
    canToggleStandings,
    tableSettings,
    leaguePerformance,
    divisionLeaders,
    toggleStandingsExpanded: () => league.standingsExpanded.update((expanded) => !expanded),
  };
}
