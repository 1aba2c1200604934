import type { Match } from '../data/matches/match.record';
import { playersOf, type MatchPlayer } from './match-seats.rules';

/** Who stands on court in a player's place, as others read it: "(Sub) Eva Couto", or "Sub" while nobody was found. */
export function onCourtFor({ substitutions = [] }: Pick<Match, 'substitutions'>, player: MatchPlayer): MatchPlayer {
  const substitution = substitutions.find(
    ({ status, replacedPlayerId }) => status !== 'cancelled' && replacedPlayerId === player.id,
  );
  const name = substitution?.substitutePlayerName?.trim();
  if (substitution?.status === 'assigned' && name) {
    // Substitutes can be replaced as well.
    const others = substitutions.filter((other) => other !== substitution);
    const substitute = { id: substitution.substitutePlayerId ?? '', name: `(Sub) ${name}` };
    return onCourtFor({ substitutions: others }, substitute);
  }
  if (substitution?.origin === 'season_withdrawal') {
    return { id: '', name: substitution.displayPlaceholderName?.trim() || 'Sub' };
  }
  return player;
}

export const getMatchPlayerDisplayName = (match: Pick<Match, 'substitutions'>, player: MatchPlayer): string =>
  onCourtFor(match, player).name;

/** The substitute's own name, by which people find the right initials. */
export const withoutSubstituteMark = (displayName: string): string => displayName.replace(/^\(Sub\) /, '');

type Four<T> = [T, T, T, T];

/** Both of team A, then both of team B, with the substitutes in their places. */
export const peopleOnCourt = (match: Match): Four<MatchPlayer> =>
  playersOf(match).map((player) => onCourtFor(match, player)) as Four<MatchPlayer>;

export const getMatchPlayerDisplayNames = (match: Match): Four<string> =>
  peopleOnCourt(match).map(({ name }) => name) as Four<string>;
