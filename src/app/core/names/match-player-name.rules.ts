import type { Match } from '../data/matches/match.record';
import { foldText } from './text-keys';

/** Who stands on court in a player's place: matches keep the names with which they were drawn up. */
export function getMatchPlayerDisplayName(
  { substitutions = [] }: Pick<Match, 'substitutions'>,
  player: string,
): string {
  const key = foldText(player);
  const substitution = substitutions.find(
    ({ status, replacedPlayerName }) => status !== 'cancelled' && foldText(replacedPlayerName) === key,
  );
  const substitute = substitution?.substitutePlayerName?.trim();
  if (substitution?.status === 'assigned' && substitute) {
    // Substitutes can be replaced as well.
    const others = substitutions.filter((other) => other !== substitution);
    const present = getMatchPlayerDisplayName({ substitutions: others }, substitute);
    return present === substitute ? `(Sub) ${substitute}` : present;
  }
  if (substitution?.origin === 'season_withdrawal') return substitution.displayPlaceholderName?.trim() || 'Sub';
  return player;
}

/** The substitute's own name, by which people find the right initials. */
export const withoutSubstituteMark = (displayName: string): string => displayName.replace(/^\(Sub\) /, '');

/** Both of team A, then both of team B. */
export const getMatchPlayerDisplayNames = (match: Match): [string, string, string, string] => [
  getMatchPlayerDisplayName(match, match.teamA.player1Name),
  getMatchPlayerDisplayName(match, match.teamA.player2Name),
  getMatchPlayerDisplayName(match, match.teamB.player1Name),
  getMatchPlayerDisplayName(match, match.teamB.player2Name),
];
