import { FakeDocuments } from '../../../../testing/fake-documents';
import { leagueMemberWrites } from './league-member.writes';

describe('league members', () => {
  it('writes `globalAdminManaged` to both documents, also when it is false', async () => {
    const store = new FakeDocuments();
    const member = {
      id: 'liga__ana',
      leagueId: 'liga',
      userId: 'ana',
      role: 'league_admin',
      status: 'active',
    } as const;
    await leagueMemberWrites(store).upsertLeagueMember({ ...member, globalAdminManaged: false, joinedAt: '' });
    expect(store.batches).toHaveLength(1);
    for (const path of ['leagueMembers/liga__ana', 'leagueMemberAccess/liga/members/ana']) {
      expect(store.written(path)).toMatchObject({ role: 'league_admin', globalAdminManaged: false });
    }
  });
});
