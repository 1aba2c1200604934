import { FakeDocuments } from '../../../../testing/fake-documents';
import { divisionMemberWrites } from './division-member.writes';
import { leagueMemberWrites } from './league-member.writes';

describe('division members', () => {
  it('copies a profile to all places of a user, 450 at once', async () => {
    const places = Array.from({ length: 999 }, (_, index) => [
      `divisionMembers/m-${index}`,
      { userId: 'ana', email: 'ana@clube.test', displayName: 'Ana' },
    ]);
    const store = new FakeDocuments({
      ...Object.fromEntries(places),
      'divisionMembers/child': { userId: 'local-player-rui', email: 'ana@clube.test', displayName: 'Rui' },
      'divisionMembers/bruno': { userId: 'bruno', email: '' },
    });
    const { syncDivisionMemberProfileForUser } = divisionMemberWrites(store);
    expect(await syncDivisionMemberProfileForUser({ userId: ' ', displayName: 'Ana' })).toBe(0);
    expect(await syncDivisionMemberProfileForUser({ userId: 'ana', displayName: ' ' })).toBe(999);
    expect(store.batches.map((batch) => batch.length)).toEqual([450, 450, 99]);
    expect(store.written('divisionMembers/m-0')).toMatchObject({ displayName: 'Player', formerNames: ['Ana'] });
    expect(store.written('divisionMembers/child')).toBeUndefined();
  });

  it('leaves a player the name that the club has given them when they change something else', async () => {
    const store = new FakeDocuments({ 'divisionMembers/m': { userId: 'carlinha', displayName: 'Carla Pinto' } });
    await divisionMemberWrites(store).syncDivisionMemberProfileForUser({ userId: 'carlinha', nickname: ' Cá ' });
    const { updatedAt, ...written } = store.written('divisionMembers/m') ?? {};
    expect([updatedAt !== undefined, JSON.parse(JSON.stringify(written))]).toEqual([true, { nickname: 'Cá' }]);
  });
});

describe('league members', () => {
  it('writes who manages a role in both places, also when nobody does', async () => {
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
    for (const place of ['leagueMembers/liga__ana', 'leagueMemberAccess/liga/members/ana']) {
      expect(store.written(place)).toMatchObject({ role: 'league_admin', globalAdminManaged: false });
    }
  });
});
