import { mapDivision, type Division } from './division.record';

export const aDivision = (fields: Partial<Division> = {}): Division => ({
  ...mapDivision('liga-season-1-division-1', { seasonId: 'liga-season-1', name: 'Divisão 1' }),
  ...fields,
});
