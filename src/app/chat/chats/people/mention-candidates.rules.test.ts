import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { aDivision } from '../../../core/data/competition/division.fixture';
import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { mapLeagueMember } from '../../../core/data/competition/league-member.record';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import { getEligibleUserIds, mentionCandidates, type MentionScene } from './mention-candidates.rules';

const leagueMember = (userId: string, role = 'player') =>
  mapLeagueMember(`liga-${userId}`, { leagueId: 'liga', userId, role, status: 'active' });
const player = (userId: string, displayName: string, fields = {}) =>
  aDivisionMember({ id: userId, userId, displayName, email: `${userId}@clube.test`, ...fields });

const scene = (fields: Partial<MentionScene>): MentionScene => ({
  channel: aChatChannel(),
  leagueId: 'liga',
  leagueMembers: [...['ana', 'rui', 'eva'].map((userId) => leagueMember(userId)), leagueMember('rita', 'league_admin')],
  divisionMembers: [player('ana', 'Ana Sá'), player('rui', 'Rui'), player('eva', 'ana sa', { nickname: 'Evita' })],
  clubPlayers: [],
  profiles: new Map(),
  divisionOf: () => undefined,
  currentUserId: 'nobody',
  ...fields,
});

it.each<[string, Parameters<typeof aChatChannel>[0], string[]]>([
  ['the club-wide channel', { clubWideAccess: true }, ['ana', 'eva', 'nuno', 'rita', 'rui']],
  ['a channel in which admins write', { writeMode: 'admins' }, ['rita']],
  [
    'a match',
    { type: 'match', accessMode: 'players', participantUserIds: ['ana', 'rui'], participantNames: ['Ana Sá'] },
    ['ana', 'rita', 'rui'],
  ],
  ['a division', { type: 'division', accessMode: 'divisions', divisionId: 'outra' }, ['rita']],
  ['a channel for some people', { type: 'custom', accessMode: 'custom', allowedUserIds: ['fora'] }, ['fora', 'rita']],
  ['a channel for nobody in particular', { type: 'custom', accessMode: 'custom' }, ['ana', 'eva', 'rita', 'rui']],
])('offers those who read %s', (_, channel, userIds) => {
  const clubPlayers = [aClubPlayer({ userId: 'nuno', accountStatus: 'active' })];
  const found = getEligibleUserIds(scene({ channel: aChatChannel(channel), clubPlayers }));
  expect([...found].sort()).toEqual(userIds);
});

it('tells people with the same name apart without their addresses, and never offers the user', () => {
  const divisionMembers = [
    player('ana', 'Ana Sá', { divisionId: 'd1' }),
    player('rui', 'Rui', { divisionId: 'd1' }),
    player('eva', 'ana sa', { nickname: 'Evita', divisionId: 'd2' }),
    player('rita', 'Ana Sá', { divisionId: 'd2' }),
  ];
  const divisionOf = (id: string) => aDivision({ id, name: `Divisão ${id.slice(1)}` });
  const candidates = mentionCandidates(scene({ divisionMembers, divisionOf, currentUserId: 'rui' }));
  expect(candidates.map(({ mentionLabel, secondaryLabel }) => [mentionLabel, secondaryLabel])).toEqual([
    ['Ana Sá (Divisão 1)', 'Divisão 1'],
    ['ana sa (Evita)', 'Divisão 2 · Evita'],
    ['Ana Sá (rita)', 'Divisão 2 · rita'],
  ]);
  expect(JSON.stringify(candidates)).not.toContain('@');
});

it('searches a large club before it cuts the list, and finds nobody by an address', () => {
  const clubPlayers = Array.from({ length: 300 }, (_, place) =>
    aClubPlayer({
      userId: `p${place}`,
      displayName: place === 299 ? 'Vera Soares' : `Ana ${place}`,
      email: `vera${place}@clube.test`,
      accountStatus: 'active',
    }),
  );
  const large = scene({ channel: aChatChannel({ type: 'global' }), clubPlayers });
  expect(mentionCandidates(large)).toHaveLength(250);
  expect(mentionCandidates(large, '@véra').map(({ displayName }) => displayName)).toEqual(['Vera Soares']);
});
