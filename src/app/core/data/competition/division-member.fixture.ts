import { mapDivisionMember, type DivisionMember } from './division-member.record';

export const aDivisionMember = (fields: Partial<DivisionMember> = {}): DivisionMember => ({
  ...mapDivisionMember('ana-member', { divisionId: 'liga-season-1-division-1', userId: 'ana', displayName: 'Ana' }),
  ...fields,
});
