import { mapClubPlayer, type ClubPlayer } from './club-player.record';

const createdAt = '2026-01-05T09:00:00.000Z';

export const aClubPlayer = (fields: Partial<ClubPlayer> = {}): ClubPlayer => ({
  ...mapClubPlayer('ana-card', { clubId: 'clube', displayName: 'Ana Reis', createdAt, updatedAt: createdAt }),
  ...fields,
});
