import { Draft } from '../documents/documents';
import { isFields, text, withoutFields, type Fields } from '../documents/values';
import { collectionNameOf } from '../records/changes';
import { rebuildAllRows } from '../records/rebuild-rows';
import type { World } from '../world';
import { marlume, seedClub } from './clube';

/** What only this release stores. */
const ofThisRelease =
  /^(rights|clubPeople|userClubAccess|clubPlayerLeagueMemberships|chatChannelMemberships|chatReadStates)\//;

/** What an earlier release has stored instead of each document. Several older forms are mixed, as in a real club. */
const earlier: Readonly<Record<string, (stored: Fields) => Fields | undefined>> = {
  clubAccounts: (club) => withoutFields(club, 'status'),
  leagues: (league) =>
    withoutFields(league, 'clubAccountId', league['id'] === 'liga-de-verao' ? 'accountId' : 'clubId'),
  users: (user) => ({
    ...withoutFields(user, 'emailVerificationRequired', 'emailVerifiedAt', ...(user['id'] === 'gil' ? ['name'] : [])),
    ...nicknameOf(user['id']),
  }),
  leagueMembers: (member) => withoutFields(member, 'status', ...(member['role'] === 'player' ? ['role'] : [])),
  'leagueMemberAccess/members': (member) => withoutFields(member, 'status'),
  clubPlayers: earlierCard,
  divisionMembers: earlierPlace,
  matches: earlierMatch,
  chats: (channel) =>
    withoutFields(
      channel,
      'status',
      'sharedLeagueIds',
      'sharedGroupId',
      'chatSchemaVersion',
      'counterEpoch',
      'messageCount',
    ),
  messages: (message) =>
    withoutFields(
      message,
      ...[
        'schemaVersion',
        'sequence',
        'countsTowardUnread',
        'notificationEvent',
        'channelLeagueIds',
        'reactionsByUser',
      ],
      ...['firestoreCreatedAt', 'updatedAt', 'channelId', 'step'],
    ),
};

const nicknameOf = (userId: Fields[string] | undefined): Fields => ({
  ...(userId === 'helena' && { nickname: 'Lena' }),
});

function earlierCard(card: Fields): Fields | undefined {
  switch (card['userId']) {
    case 'ana':
      return { ...card, accountStatus: 'local' };
    case 'bruno':
      return withoutFields(card, 'accountStatus');
    case 'carla':
      return undefined;
    case 'duarte':
      return { ...withoutFields(card, 'userId'), legacyUserIds: ['duarte'], accountStatus: 'local' };
    case 'eva':
      return { ...card, accountStatus: 'invited' };
    case 'filipe':
      return { ...withoutFields(card, 'normalizedEmail'), email: 'Filipe@Clube.test' };
    default:
      return { ...card, ...nicknameOf(card['userId']) };
  }
}

function earlierPlace(stored: Fields): Fields {
  const place = withoutFields(stored, 'clubPlayerId', 'leagueStatus', 'accountStatus');
  const email = `${text(place['userId'])}@clube.test`;
  switch (place['userId']) {
    case 'duarte':
    case 'filipe':
      return { ...place, email };
    case 'gil':
      return { ...place, email, playerId: 'gil' };
    default:
      return { ...withoutFields(place, 'playerId'), email, ...nicknameOf(place['userId']) };
  }
}

/** Matches named their players, one of them by her nickname. */
function earlierMatch(match: Fields): Fields {
  const team = (stored: Fields[string] | undefined): Fields =>
    Object.fromEntries(
      Object.entries(isFields(stored) ? withoutFields(stored, 'player1Id', 'player2Id') : {}).map(([seat, name]) => [
        seat,
        name === 'Helena Vaz' && match['status'] === 'final' ? 'Lena' : name,
      ]),
    );
  const kept = withoutFields(match, 'people', 'playerIds', 'playerUserIds');
  return { ...kept, teamA: team(match['teamA']), teamB: team(match['teamB']) };
}

/** Each league had a general channel of its own. */
function separateGeneralChannel(draft: Draft): void {
  const shared = draft.get(`chats/${marlume.id}__global`)!;
  const own = withoutFields(shared.fields, 'clubWideAccess');
  const quiet = Object.keys(own).filter((name) => name.startsWith('lastMessage'));
  const subtitle = 'Canal geral da liga';
  for (const [leagueId, fields] of [
    ['liga-de-verao', own],
    ['liga-noturna', withoutFields(own, ...quiet)],
  ] as const)
    draft.set(`chats/${leagueId}__global`, { ...fields, id: `${leagueId}__global`, leagueId, subtitle });
  draft.remove(shared.path);
}

/** Changes the documents of the club to what an earlier release has stored. */
export function storeAsEarlier(world: World): void {
  const draft = new Draft(world.documents);
  for (const { path, fields } of world.documents.all()) {
    const change = earlier[collectionNameOf(path)];
    const stored = ofThisRelease.test(path) ? undefined : change ? change(fields) : fields;
    if (!stored) draft.remove(path);
    else if (stored !== fields) draft.set(path, stored);
  }
  separateGeneralChannel(draft);
  world.documents.apply(draft);
}

/** The club of an earlier release, after the first deploy of this one has brought its records up to date. */
export function seedEarlierClub(world: World, now: Date): void {
  seedClub(world, now);
  storeAsEarlier(world);
  rebuildAllRows(world);
}
