import type { MatchAvatarItem } from './match-avatars.rules';

/** What every list says of a match. */
export interface MatchItem {
  readonly divisionId: string;
  readonly matchId: string;
  readonly divisionName: string;
  readonly roundName: string;
  readonly courtName: string;
  readonly playersLabel: string;
  readonly avatarItems: readonly MatchAvatarItem[];
}
