import { mapSeason, type Season } from './season.record';

export const aSeason = (fields: Partial<Season> = {}): Season => ({
  ...mapSeason('liga-season-1', {
    leagueId: 'liga',
    status: 'active',
    startDate: '2026-02-03',
    createdAt: '2026-01-05T09:00:00.000Z',
  }),
  ...fields,
});
