import { mapClubAccount, type ClubAccount } from './club-account.record';

export const aClubAccount = (fields: Partial<ClubAccount> = {}): ClubAccount => ({
  ...mapClubAccount('clube', { name: 'Clube', createdAt: '2026-01-05T09:00:00.000Z' }),
  ...fields,
});
