import { mapLeague, type League } from './league.record';

export const aLeague = (fields: Partial<League> = {}): League => ({
  ...mapLeague('liga', {
    name: 'Liga',
    clubAccountId: 'clube',
    createdAt: '2026-01-05T09:00:00.000Z',
    structureSettings: { scheduling: { startDate: '2026-02-03' } },
  }),
  ...fields,
});
