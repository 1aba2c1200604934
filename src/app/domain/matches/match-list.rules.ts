import { roundNumberOf } from '../../core/names/competition-id.rules';
import type { Match } from '../../core/data/matches/match.record';
import { playerNamesOf } from './match-players.rules';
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

/** The same list when nothing lies over its matches, so that nobody has to look again. */
export const withOverrides = (
  matches: readonly Match[],
  overrides: ReadonlyMap<string, MatchResultOverride>,
): readonly Match[] =>
  matches.some(({ id }) => overrides.has(id))
    ? matches.map((match) => {
        const entered = overrides.get(match.id);
        // Sets that were typed and never sent must not hide the result that somebody else has sent since.
        if (!entered || (!entered.status && !isOpenToResult(match))) return match;
        const { status = match.status, score = match.score } = entered;
        return { ...match, status, score };
      })
    : matches;

/** What was changed on this device lies over the generated calendar, unless other people play in it. */
export function mergeLoadedMatchesWithMock(
  loaded: readonly Match[],
  generated: readonly Match[],
  memberNames: readonly string[],
): readonly Match[] {
  const isKnown = (name: string) => memberNames.length === 0 || memberNames.includes(name);
  if (generated.length === 0) return loaded;
  if (!loaded.every((match) => playerNamesOf(match).every(isKnown))) return generated;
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
