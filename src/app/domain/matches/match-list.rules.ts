import { roundNumberOf } from '../../core/names/competition-id.rules';
import type { Match } from '../../core/data/matches/match.record';

/** Sorts matches by round, and then by id as text. */
export const sortMatches = (matches: readonly Match[]): Match[] =>
  matches
    .map((match) => ({ match, round: roundNumberOf(match.roundId) }))
    .sort((a, b) => a.round - b.round || (a.match.id < b.match.id ? -1 : Number(a.match.id > b.match.id)))
    .map(({ match }) => match);

/** Whether a result can be entered: for the first time, or again after a rejection. */
export const isOpenToResult = ({ status }: Pick<Match, 'status'>): boolean =>
  status === 'scheduled' || status === 'conflict';

/** Whether a player has requested another date, and no new date is set yet. */
export const isPendingMatchReschedule = ({ rescheduleMeta }: Pick<Match, 'rescheduleMeta'>): boolean =>
  rescheduleMeta?.status === 'requested' || rescheduleMeta?.status === 'waiting_new_date';
