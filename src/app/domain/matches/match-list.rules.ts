import { roundNumberOf } from '../../core/names/competition-id.rules';
import type { Match } from '../../core/data/matches/match.record';

/** By round; within one, ids are compared as text. */
export const sortMatches = (matches: readonly Match[]): Match[] =>
  matches
    .map((match) => ({ match, round: roundNumberOf(match.roundId) }))
    .sort((a, b) => a.round - b.round || (a.match.id < b.match.id ? -1 : Number(a.match.id > b.match.id)))
    .map(({ match }) => match);

/** A match whose result is still to be entered, or to be entered anew. */
export const isOpenToResult = ({ status }: Pick<Match, 'status'>): boolean =>
  status === 'scheduled' || status === 'conflict';

/** Somebody asked for another day, and none is set yet. */
export const isPendingMatchReschedule = ({ rescheduleMeta }: Pick<Match, 'rescheduleMeta'>): boolean =>
  rescheduleMeta?.status === 'requested' || rescheduleMeta?.status === 'waiting_new_date';
