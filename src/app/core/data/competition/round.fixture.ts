import { mapRound, type Round } from './round.record';

export const aRound = (fields: Partial<Round> = {}): Round => ({
  ...mapRound('liga-season-1-division-1-round-1', {
    seasonId: 'liga-season-1',
    divisionId: 'liga-season-1-division-1',
    name: 'Jornada 1',
    scheduledDate: '2026-02-03',
  }),
  ...fields,
});
