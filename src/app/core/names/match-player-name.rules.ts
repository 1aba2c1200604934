import type { Match, MatchSubstitution } from '../data/matches/match.record';
import { playersOf, type MatchPlayer } from './match-seats.rules';

/** The substitution of a player, unless it was cancelled. */
export const substitutionOf = (
  { substitutions = [] }: Pick<Match, 'substitutions'>,
  playerId: string,
): MatchSubstitution | undefined =>
  substitutions.find(({ status, replacedPlayerId }) => status !== 'cancelled' && replacedPlayerId === playerId);

/**
 * The person who plays in the place of `player`: the player, or a substitute as "(Sub) Eva Couto". The name is "Sub" if
 * the player left the season and has no substitute.
 */
export function onCourtFor({ substitutions = [] }: Pick<Match, 'substitutions'>, player: MatchPlayer): MatchPlayer {
  const substitution = substitutionOf({ substitutions }, player.id);
  const name = substitution?.substitutePlayerName?.trim();
  if (substitution?.status === 'assigned' && name) {
    // A substitute can be replaced as well.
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

export const withoutSubstituteMark = (displayName: string): string => displayName.replace(/^\(Sub\) /, '');

type Four<T> = [T, T, T, T];
type PlayedMatch = Pick<Match, 'teamA' | 'teamB' | 'substitutions'>;

/** The four people who play a match: team A, then team B. Substitutes are in the place of the players they replace. */
export const peopleOnCourt = (match: PlayedMatch): Four<MatchPlayer> =>
  playersOf(match).map((player) => onCourtFor(match, player)) as Four<MatchPlayer>;

export const getMatchPlayerDisplayNames = (match: PlayedMatch): Four<string> =>
  peopleOnCourt(match).map(({ name }) => name) as Four<string>;

/** The people who play a match: "Ana Reis / (Sub) Rui Lobo vs Eva Couto / Gil Nunes". */
export function onCourtLabel(match: PlayedMatch): string {
  const [a1, a2, b1, b2] = getMatchPlayerDisplayNames(match);
  return `${a1} / ${a2} vs ${b1} / ${b2}`;
}
