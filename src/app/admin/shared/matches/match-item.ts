/*
 * Data of one match, prepared as texts and avatars, so that lists can show it without further
 * lookups.
 */
import type { MatchAvatarItem } from './match-avatars.rules';

/** Fields that all match lists show. */
export interface MatchItem {
  readonly divisionId: string;
  readonly matchId: string;
  readonly divisionName: string;
  readonly roundName: string;
  readonly courtName: string;
  readonly playersLabel: string;
  readonly avatarItems: readonly MatchAvatarItem[];
}
