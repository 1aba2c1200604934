import type { ClubPlayer } from '../../core/data/people/club-player.record';

/** The accounts that the club has disabled. One disabled card is enough, even if others are active. */
export const disabledPeople = (players: readonly ClubPlayer[]): ReadonlySet<string> =>
  new Set(
    players.flatMap(({ accountStatus, userId, disabledUserId }) =>
      accountStatus === 'disabled' ? (userId ?? disabledUserId ?? []) : [],
    ),
  );
