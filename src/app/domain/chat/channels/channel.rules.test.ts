import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { clubWideChannelsOf, channelsOfLeague, sortChannels } from './channel-list.rules';
import { mergeMemberships } from './channel-access.rules';
import {
  getCustomChannelId,
  hashSharedLeagueIds,
  mergeChannelRequest,
  normalizeChatChannel,
  normalizeSharedLeagueIds,
} from './channel.rules';

const aChannel = (fields: Partial<ChatChannel>): ChatChannel =>
  normalizeChatChannel({
    id: 'c',
    leagueId: 'liga-1',
    type: 'custom',
    status: 'active',
    title: 'Canal',
    createdAt: '2026-01-01T00:00:00.000Z',
    ...fields,
  });

describe('ids of channels', () => {
  it('sort leagues in natural order, but hash them in character order', () => {
    expect(normalizeSharedLeagueIds('liga-10', [' liga-2 ', 'liga-1', 'liga-10', ''])).toEqual([
      'liga-1',
      'liga-2',
      'liga-10',
    ]);
    expect(hashSharedLeagueIds(['liga-2', 'liga-1'])).toBe('dba4l6');
  });

  it.each([
    ['Treinos de Sábado', 'l__custom__treinos-de-sabado-5'],
    ['!!!', 'l__custom__canal-5'],
  ])('contain the title of a custom channel: "%s"', (title, id) => {
    expect(getCustomChannelId('l', title, 5)).toBe(id);
  });
});

describe('the normal form of a channel', () => {
  it.each<[Partial<ChatChannel>, Partial<ChatChannel>]>([
    [
      { type: 'division', divisionId: 'd1', writeMode: 'all', allowedDivisionIds: ['x'] },
      { accessMode: 'divisions', writeMode: 'members', allowedDivisionIds: ['d1'] },
    ],
    [{ type: 'division', allowedDivisionIds: ['x', ' x', ''] }, { allowedDivisionIds: ['x'] }],
    [
      { type: 'global', writeMode: 'members' },
      { accessMode: 'league', writeMode: 'all', clubWideAccess: true },
    ],
    [
      { accessMode: 'admins', writeMode: 'all', allowedUserIds: ['ana'] },
      { writeMode: 'admins', allowedUserIds: [] },
    ],
    [
      { accessMode: 'players', allowedUserIds: ['ana'], allowedDivisionIds: ['d1'] },
      { writeMode: 'members', allowedUserIds: ['ana'], allowedDivisionIds: [] },
    ],
    [
      { subtitle: ' ', title: ' A ' },
      { subtitle: undefined, title: 'A', sharedLeagueIds: ['liga-1'] },
    ],
  ])('turns %o into %o', (stored, normal) => {
    expect(aChannel(stored)).toMatchObject(normal);
  });
});

describe('preparing a channel that exists', () => {
  it('keeps its settings, and adds players', () => {
    const held = aChannel({
      type: 'match',
      status: 'archived',
      avatarUrl: 'a.png',
      writeMode: 'admins',
      participantUserIds: ['ana', 'bruno'],
      allowedUserIds: ['gil'],
    });
    const request = aChannel({
      type: 'match',
      title: 'Novo',
      participantUserIds: ['carla', 'ana'],
      writeMode: 'members',
    });
    expect(mergeChannelRequest(held, request)).toMatchObject({
      title: 'Novo',
      status: 'archived',
      avatarUrl: 'a.png',
      writeMode: 'admins',
      participantUserIds: ['ana', 'bruno', 'carla'],
      allowedUserIds: ['gil'],
    });
  });
});

describe('the list of channels', () => {
  const ids = (channels: readonly ChatChannel[]) => channels.map((channel) => channel.id);

  it('shows one general channel of a league: a shared one first, even when it is archived', () => {
    const own = aChannel({ id: 'own', type: 'global' });
    const shared = aChannel({ id: 'shared', type: 'global', status: 'archived', sharedLeagueIds: ['liga-2'] });
    const division = aChannel({ id: 'division', type: 'division' });
    expect(ids(channelsOfLeague([own, division, shared], 'liga-1'))).toEqual(['division', 'shared']);
    expect(ids(channelsOfLeague([own, division, shared], 'liga-2'))).toEqual(['shared']);
  });

  it('shows the general channel named after the club before an older one of the same club', () => {
    const older = aChannel({
      id: 'older',
      type: 'global',
      sharedGroupId: 'club:k',
      createdAt: '2025-01-01T00:00:00.000Z',
    });
    const named = aChannel({ id: 'k__global', type: 'global', clubAccountId: 'k', status: 'archived' });
    const other = aChannel({ id: 'other', type: 'global', clubAccountId: 'z' });
    expect(ids(clubWideChannelsOf([older, named, other], ' k '))).toEqual(['k__global']);
    expect(clubWideChannelsOf([older, named], ' ')).toEqual([]);
  });

  it('sorts by latest activity, then general before division, then by title in natural order', () => {
    const quiet = { createdAt: '2025-01-01T00:00:00.000Z' };
    const channels = [
      aChannel({ ...quiet, id: 'ten', title: 'Divisão 10', type: 'division' }),
      aChannel({ ...quiet, id: 'two', title: 'divisao 2', type: 'division' }),
      aChannel({ ...quiet, id: 'general', title: 'Z', type: 'global' }),
      aChannel({ ...quiet, id: 'summary', lastMessageAt: '2026-03-01T00:00:00.000Z' }),
      aChannel({ ...quiet, id: 'loaded' }),
    ];
    const lastMessageTime = (id: string) => (id === 'loaded' ? Date.parse('2026-04-01') : 0);
    expect(ids(sortChannels(channels, lastMessageTime))).toEqual(['loaded', 'summary', 'general', 'two', 'ten']);
  });
});

it('adds up the rights that a user has through several leagues', () => {
  const row = {
    version: 1,
    channelId: 'c',
    userId: 'ana',
    canRead: true,
    canManage: false,
    channelType: 'global',
  } as const;
  expect(
    mergeMemberships([
      { ...row, leagueIds: ['b'], canWrite: false, channelStatus: 'archived', updatedAt: '2026-01-02' },
      { ...row, leagueIds: ['a'], canWrite: true, channelStatus: 'active', updatedAt: '2026-01-01' },
    ]),
  ).toMatchObject({ leagueIds: ['a', 'b'], canWrite: true, channelStatus: 'active', updatedAt: '2026-01-02' });
});
