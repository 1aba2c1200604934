import { FakeDocuments } from '../../../../testing/fake-documents';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { ClubInvite } from '../clubs/club-invite.record';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { aClubPlayer } from './club-player.fixture';
import type { ClubPlayerLeagueMembership } from './club-player.record';
import { clubAccountWrites } from '../clubs/club-account.writes';
import { clubPlayerWrites } from './club-player.writes';
import { inviteWrites } from '../clubs/invite.writes';
import { userWrites } from './user.writes';

const now = '2026-02-03T19:00:00.000Z';
const card = 'ana-card';
const cardPath = `clubPlayers/${card}`;
const rowPath = 'leagueMembers/liga__ana';
const mirrorPath = 'leagueMemberAccess/liga/members/ana';

const membership = (fields: Partial<ClubPlayerLeagueMembership> = {}): ClubPlayerLeagueMembership => ({
  id: '',
  clubId: 'clube',
  clubPlayerId: card,
  leagueId: 'liga',
  userId: 'ana',
  status: 'active',
  seasonId: 'liga-season-1',
  joinedAt: '',
  createdAt: '',
  updatedAt: '',
  ...fields,
});

beforeEach(() => vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

describe('invites', () => {
  const invite: ClubInvite = {
    id: 'convite',
    clubId: 'clube',
    playerId: card,
    email: ' Ana@Clube.test ',
    normalizedEmail: '',
    status: 'pending',
    shortCode: ' tvo-abc12 ',
    createdAt: '',
    migratedFromInviteIds: [],
  };

  it('links the card and all its leagues in one batch, but not its places', async () => {
    const place = { clubPlayerId: card, playerId: card };
    const store = new FakeDocuments({ 'divisionMembers/m': place });
    const clubPlayer = aClubPlayer({ activeLeagueIds: ['liga', '', 'liga'] });
    await inviteWrites(store).acceptClubInvite({ invite, clubPlayer, userId: 'ana', email: ' Ana@Clube.test' });
    expect(store.batches).toHaveLength(1);
    expect(store.log).toEqual([
      'merge clubInvites/convite',
      `merge ${cardPath}`,
      `merge ${rowPath}`,
      `merge ${mirrorPath}`,
    ]);
    const account = {
      userId: 'ana',
      accountStatus: 'active',
      acceptedClubInviteId: 'convite',
    };
    expect(store.written(cardPath)).toMatchObject({ ...account, email: 'ana@clube.test' });
    const row = { role: 'player', status: 'active', clubId: 'clube', ...place };
    expect(store.written(rowPath)).toMatchObject({ ...row, id: 'liga__ana', joinedAt: now });
    expect(store.written(mirrorPath)).toMatchObject(row);
    expect(store.written(mirrorPath)).not.toHaveProperty('joinedAt');
  });

  it('stores an invite with its short code in capitals, and deletes both together', async () => {
    const store = new FakeDocuments({ 'clubInvites/convite': { shortCode: 'tvo-abc12' } });
    await inviteWrites(store).upsertClubInvite(invite);
    expect(store.written('clubInvites/convite')).toMatchObject({ shortCode: ' tvo-abc12 ', createdAt: now });
    expect(store.written('clubInviteCodes/TVO-ABC12')).toMatchObject({ id: 'TVO-ABC12', inviteId: 'convite' });

    store.batches.length = 0;
    await inviteWrites(store).deleteClubInvite(' ');
    await inviteWrites(store).deleteClubInvite(' convite ');
    expect(store.log).toEqual(['remove clubInvites/convite', 'remove clubInviteCodes/TVO-ABC12']);
  });
});

describe('club players in leagues', () => {
  const admin = { leagueId: 'liga', userId: 'ana', role: 'league_admin' };
  const player = { leagueId: 'liga', userId: 'ana' };
  const clubPlayer = aClubPlayer({ userId: ' ana ', activeLeagueIds: ['liga', 'outra'] });

  it.each<[string, StoredFields, string[]]>([
    ['a player', player, [`merge ${rowPath}`, `merge ${mirrorPath}`]],
    ['an admin, who keeps the role', admin, []],
  ])('places %s', async (_who, stored, expected) => {
    const store = new FakeDocuments({ [mirrorPath]: stored });
    await clubPlayerWrites(store).saveClubPlayerLeagueMembership({ membership: membership(), clubPlayer });
    expect(store.log.slice(2)).toEqual(expected);
    expect(store.written(cardPath)).toMatchObject({ activeLeagueIds: ['outra', 'liga'] });
    expect(store.written(`clubPlayerLeagueMemberships/${card}__liga`)).toMatchObject({
      id: `${card}__liga`,
      placement: fieldDeletion,
      divisionId: fieldDeletion,
      joinedAt: now,
    });
  });

  it.each<[string, StoredFields, string[]]>([
    ['a player', player, [`remove ${rowPath}`, `remove ${mirrorPath}`]],
    ['an admin, who stays in the league', admin, []],
  ])('removes %s', async (_who, stored, expected) => {
    const store = new FakeDocuments({ [rowPath]: stored, [mirrorPath]: stored });
    await clubPlayerWrites(store).removeClubPlayerLeagueMembership({ membership: membership(), clubPlayer });
    expect(store.log.slice(2)).toEqual(expected);
    expect(store.written(cardPath)).toMatchObject({ activeLeagueIds: ['outra'] });
    const written = store.written(`clubPlayerLeagueMemberships/${card}__liga`);
    expect(written).toMatchObject({ status: 'removed', removedAt: now, divisionId: fieldDeletion });
    expect(written).not.toHaveProperty('seasonId');
  });

  it('disables and enables an account without changing the role of an admin', async () => {
    const store = new FakeDocuments({
      [rowPath]: admin,
      'leagueMembers/outra__ana': { leagueId: 'outra', userId: 'ana' },
      'leagueMembers/terceira__ana': { leagueId: 'terceira', userId: 'ana' },
      // Removed by another admin since the page was loaded.
      [`clubPlayerLeagueMemberships/${card}__quarta`]: { status: 'removed' },
    });
    const memberships = [
      membership(),
      membership({ leagueId: 'outra' }),
      membership({ leagueId: 'terceira', status: 'removed' }),
      membership({ leagueId: 'quarta' }),
    ];
    for (const enabled of [false, true]) {
      await clubPlayerWrites(store).setClubPlayerAccountEnabled({ clubPlayer, memberships, enabled });
      const status = enabled ? 'active' : 'disabled';
      expect(store.written(cardPath)).toMatchObject({ accountStatus: status, activeLeagueIds: ['liga', 'outra'] });
      for (const path of [rowPath, mirrorPath]) expect(store.written(path)).toMatchObject({ status, role: undefined });
      expect(store.written('leagueMembers/outra__ana')).toMatchObject({ status, role: 'player' });
      expect(store.written('leagueMembers/terceira__ana')).toBeUndefined();
    }
  });

  it.each([
    [{ userId: 'ana' }, 'active'],
    [{ email: 'ana@clube.test' }, 'invited'],
    [{}, 'local'],
  ])('enables a card with %j as %s', async (fields, accountStatus) => {
    const store = new FakeDocuments();
    const writes = clubPlayerWrites(store);
    await writes.setClubPlayerAccountEnabled({ clubPlayer: aClubPlayer(fields), memberships: [], enabled: true });
    expect(store.written(cardPath)).toMatchObject({ accountStatus });
  });
});

describe('clubs', () => {
  it.each([
    ['active', ''],
    ['disabled', leagueRefusals['pt-PT'].disabledThere],
    ['local', 'failed-precondition'],
  ])('make an admin of a person whose card is %s, or fail with "%s"', async (accountStatus, refusal) => {
    const store = new FakeDocuments({ [cardPath]: { userId: 'ana', accountStatus } });
    const member = { clubId: 'clube', userId: 'ana', role: 'club_admin', status: 'active' } as const;
    const made = clubAccountWrites(store).upsertClubAccountMember(member, card);
    await (refusal ? expect(made).rejects.toThrow(refusal) : made);
    expect(store.written('clubAccounts/clube/members/ana') === undefined).toBe(refusal !== '');
  });

  const leagues = Array.from({ length: 499 }, (_, index) => ({ id: `liga-${index}` }));

  it('rename a club with up to 499 leagues in one batch', async () => {
    const store = new FakeDocuments(Object.fromEntries(leagues.map(({ id }) => [`leagues/${id}`, { name: id }])));
    const { updateClubIdentity } = clubAccountWrites(store);
    const identity = { clubId: ' clube ', name: ' Clube Novo ', logoUrl: ' ' };
    await updateClubIdentity({ ...identity, leagues: [...leagues, { id: 'liga-1' }] });
    expect(store.batches.map((batch) => batch.length)).toEqual([500]);
    expect(store.log[0]).toBe('update clubAccounts/clube');
    expect(store.written('leagues/liga-498')).toMatchObject({
      ownerClubName: 'Clube Novo',
      clubLogoUrl: fieldDeletion,
    });

    const tooMany = updateClubIdentity({ ...identity, leagues: [...leagues, { id: 'mais-uma' }] });
    await expect(tooMany).rejects.toThrow('O clube tem demasiadas ligas para atualizar numa única operação.');
    const nameless = updateClubIdentity({ ...identity, name: ' ', leagues: [] });
    await expect(nameless).rejects.toThrow('Clube inválido para atualizar a identidade.');
    expect(store.batches).toHaveLength(1);

    // Deleted since the page was loaded. The update must not create it again.
    await updateClubIdentity({ ...identity, leagues: [{ id: 'liga-0' }, { id: 'apagada' }] });
    expect(store.log.slice(500)).toEqual(['update clubAccounts/clube', 'merge leagues/liga-0']);
  });
});

describe('users', () => {
  it('keep the read time of a deleted item', async () => {
    const store = new FakeDocuments();
    const item = { userId: 'u1', leagueId: 'L', notificationId: 'chat_mention:L__global:m-1' };
    const path = 'appNotificationStates/u1__chat_mention_L__global_m-1';
    await userWrites(store).upsertAppNotificationState({ ...item, status: 'read' });
    expect(store.written(path)).toMatchObject({ ...item, readAt: now, deletedAt: fieldDeletion });
    await userWrites(store).upsertAppNotificationState({ ...item, status: 'deleted' });
    expect(store.written(path)).toMatchObject({ deletedAt: now });
    expect(store.written(path)).not.toHaveProperty('readAt');
  });

  it('store null values, but no missing ones, in the audit log', async () => {
    const store = new FakeDocuments();
    await userWrites(store).createAdminAuditLog({
      leagueId: 'liga',
      actorUserId: 'rita',
      actorName: '',
      action: 'league_admin.promoted',
      entityType: 'leagueMember',
      entityId: 'liga__ana',
      before: null,
    });
    const [path = ''] = store.batches.flat().map((write) => write.path);
    expect(path).toMatch(/^adminAuditLogs\/.+/);
    expect(store.written(path)).toEqual({
      leagueId: 'liga',
      actorUserId: 'rita',
      action: 'league_admin.promoted',
      entityType: 'leagueMember',
      entityId: 'liga__ana',
      before: null,
      createdAt: now,
      firestoreCreatedAt: serverTime,
    });
  });
});
