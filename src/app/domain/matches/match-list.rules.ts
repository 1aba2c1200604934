import { roundNumberOf } from '../../core/names/competition-id.rules';
import type { Match } from '../../core/data/matches/match.record';
import { playerIdsOf } from './match-players.rules';
import type { MatchResultOverride } from './match-result-flow.service';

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

/** Sets that were typed and never sent are nobody's result. The same list when nothing lies over its matches. */
export const withSentResults = (
  matches: readonly Match[],
  overrides: ReadonlyMap<string, MatchResultOverride>,
): readonly Match[] =>
  matches.some(({ id }) => overrides.get(id)?.status)
    ? matches.map((match) => {
        const { status, score = match.score } = overrides.get(match.id) ?? {};
        return status ? { ...match, status, score } : match;
      })
    : matches;

/** What was changed on this device lies over the generated calendar, unless other people play in it. */
export function mergeLoadedMatchesWithMock(
  loaded: readonly Match[],
  generated: readonly Match[],
  memberIds: readonly string[],
): readonly Match[] {
  const isKnown = (id: string) => memberIds.length === 0 || memberIds.includes(id);
  if (generated.length === 0) return loaded;
  if (!loaded.every((match) => playerIdsOf(match).every(isKnown))) return generated;
  const merged = new Map(generated.map((match) => [match.id, match]));
  for (const match of loaded) {
    const mock = merged.get(match.id);
    merged.set(match.id, {
      ...mock,
      ...match,
      score: match.score ?? mock?.score,
      workflowMeta: match.workflowMeta ?? mock?.workflowMeta,
      schedulingMeta: match.schedulingMeta ?? mock?.schedulingMeta,
      rescheduleMeta: match.rescheduleMeta ?? mock?.rescheduleMeta,
      substitutions: match.substitutions ?? mock?.substitutions,
    });
  }
  return [...merged.values()];
}
