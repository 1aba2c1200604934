import { mapUserProfile, type UserProfile } from './user-profile.record';

export const aUserProfile = (fields: Partial<UserProfile> = {}): UserProfile => ({
  ...mapUserProfile('ana', { name: 'Ana Reis', email: 'ana@clube.test', createdAt: '2026-01-05T09:00:00.000Z' }),
  ...fields,
});
