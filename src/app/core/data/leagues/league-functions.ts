import { Refusal } from '../../connection/refusal';
import {
  answerField,
  callServerFunction,
  longPatience,
  type AnswerOf,
  type SentTo,
} from '../../connection/server-functions';
import { number } from '../stored-values';
import { leagueRefusals } from './league-refusals.texts';
import type { League } from './league.record';

/** The server functions that create, reset and delete leagues. */
export const leagueFunctions = {
  /** Stores a new league with its season, divisions and players, or nothing. Safe to repeat with the same `requestId`. */
  createLeague: (league: SentTo<'createLeague'>): Promise<League> =>
    callServerFunction('createLeague', league, longPatience),

  /** Stores a pasted list of players, or nothing. Safe to repeat with the same `enteredAt`. */
  importPlayers: (list: SentTo<'importPlayers'>): Promise<AnswerOf<'importPlayers'>> =>
    callServerFunction('importPlayers', list, longPatience),

  async deleteLeagueCascade(leagueId: string): Promise<LeagueDeletion> {
    if (!leagueId.trim()) throw new Refusal(leagueRefusals, 'leagueInvalid');
    const answer = await callServerFunction('deleteLeagueCascade', { leagueId: leagueId.trim() }, longPatience);
    return { ...countsOf(answer, leagueDeletionCounts), isClearing: answerField(answer, 'isClearing') === true };
  },

  /**
   * Deletes the rounds, matches, penalties, availabilities and chat channels of the season, but keeps its divisions and
   * players.
   */
  async resetSeasonCompetitionData(season: SeasonReset): Promise<SeasonResetCounts> {
    const [leagueId, seasonId] = [season.leagueId.trim(), season.seasonId.trim()];
    const payload = {
      leagueId,
      seasonId,
      setupStatus: season.setupStatus || undefined,
      setupUpdatedAt: season.setupUpdatedAt || undefined,
    };
    const answer =
      leagueId && seasonId ? await callServerFunction('resetLeagueSeason', payload, longPatience) : undefined;
    return countsOf(answer, seasonResetCounts);
  },
};

const leagueDeletionCounts = [
  'seasonsDeleted',
  'divisionsDeleted',
  'divisionMembersDeleted',
  'matchesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
export type LeagueDeletion = Readonly<Record<(typeof leagueDeletionCounts)[number], number>> & {
  /** The league is deleted, but the server is still deleting its data. */
  readonly isClearing: boolean;
};

const seasonResetCounts = [
  'roundsDeleted',
  'matchesDeleted',
  'penaltiesDeleted',
  'playerAvailabilitiesDeleted',
  'chatChannelsDeleted',
  'chatMessagesDeleted',
] as const;
type SeasonResetCounts = Readonly<Record<(typeof seasonResetCounts)[number], number>>;

interface SeasonReset {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly setupStatus?: League['setupStatus'];
  readonly setupUpdatedAt?: string;
}

const countsOf = <Name extends string>(
  answer: Readonly<Record<NoInfer<Name>, number>> | undefined,
  names: readonly Name[],
) => Object.fromEntries(names.map((name) => [name, number(answer?.[name])])) as Record<Name, number>;
