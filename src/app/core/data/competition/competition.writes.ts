import { collectionNames, documentIds } from '../collections';
import { serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, only, type Payload } from '../write-values';
import type { Division } from './division.record';
import type { Penalty } from './penalty.record';
import type { PlayerAvailability, PlayerAvailabilitySlot } from './player-availability.record';
import type { Round } from './round.record';
import type { SeasonTransitionSummary } from './season-transition.record';
import type { Season } from './season.record';

const penaltyPath = (divisionId: string, playerId: string): string =>
  `${collectionNames.penalties}/${documentIds.penalty(divisionId, playerId)}`;

export const seasonPath = (seasonId: string): string => `${collectionNames.seasons}/${seasonId}`;
export const divisionPath = (divisionId: string): string => `${collectionNames.divisions}/${divisionId}`;

/** The fields of a season to write. If `season` has no roster lock, the stored one stays. */
export const storedSeason = (season: Season): Payload<Season> => ({
  ...only(season, 'id', 'leagueId', 'name', 'status', 'startDate', 'createdAt'),
  ...filled(season, 'endDate', 'rosterLockedAt', 'rosterLockedByUserId', 'rosterLockedByName'),
  updatedAt: serverTime,
});

export const storedDivision = (division: Division): Payload<Division> => ({
  ...only(division, 'id', 'seasonId', 'name', 'order', 'maxPlayers', 'preferredDaysOfWeek'),
  updatedAt: serverTime,
});

export const competitionWrites = (store: DocumentStore) => ({
  upsertSeason: (season: Season): Promise<void> => store.write(seasonPath(season.id), storedSeason(season)),

  upsertDivision: (division: Division): Promise<void> =>
    store.write(divisionPath(division.id), storedDivision(division)),

  /** No page calls this. */
  upsertRound: (round: Round): Promise<void> =>
    store.write(`${collectionNames.rounds}/${round.id}`, { ...round, updatedAt: serverTime }),

  /** No page calls this. */
  upsertPenalty: (penalty: Penalty): Promise<void> =>
    store.write(penaltyPath(penalty.divisionId, penalty.playerId), { ...penalty, updatedAt: serverTime }),

  /** No page calls this. */
  deletePenalty: (divisionId: string, playerId: string): Promise<void> =>
    store.remove(penaltyPath(divisionId, playerId)),

  /** No page calls this. */
  upsertSeasonTransitionSummary: (leagueId: string, summary: SeasonTransitionSummary): Promise<void> =>
    store.write(`${collectionNames.seasonTransitions}/${leagueId}`, { ...summary, updatedAt: serverTime }),

  upsertPlayerAvailability: (availability: PlayerAvailability): Promise<void> => {
    const { seasonId, userId, slots } = availability;
    const path = `${collectionNames.playerAvailabilities}/${documentIds.playerAvailability(seasonId, userId)}`;
    return store.write(path, {
      ...only(availability, 'id', 'leagueId', 'seasonId', 'userId'),
      slots: slots.map((slot): Payload<PlayerAvailabilitySlot> =>
        only(slot, 'id', 'dayOfWeek', 'startTime', 'endTime', 'active'),
      ),
      updatedAt: serverTime,
    } satisfies Payload<PlayerAvailability>);
  },
});
