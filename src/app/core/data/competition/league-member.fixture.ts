import { mapLeagueMember, type LeagueMember } from './league-member.record';

export const aLeagueMember = (fields: Partial<LeagueMember> = {}): LeagueMember => ({
  ...mapLeagueMember('liga__ana', { leagueId: 'liga', userId: 'ana' }),
  ...fields,
});
