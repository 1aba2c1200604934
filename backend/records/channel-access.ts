import { idOf, type DocumentChange, type Draft, type StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { storedRecord, text, texts, type Fields } from '../documents/values';
import { leagueAdminRoles, leagueClubId, leagueIdOf, leaguesOfClubs } from '../rules/roles';
import { changesOf, createdIn, keep, collectionNameOf, touches, versionsOf } from './changes';
import { ChannelPeople, lastingTypes } from './channel-people';
import { preferenceOfLastSeason } from './former-channels';
import { readersOfMatch } from './match-players';
import { channelPathOf } from './match-requests';
import { levelIn } from './pushes';
import type { RecordWorld } from './record-world';
import { Rosters } from './roster';

const accessFields = [
  'leagueId',
  'clubAccountId',
  'sharedGroupId',
  'sharedLeagueIds',
  'clubWideAccess',
  'type',
  'status',
  'accessMode',
  'writeMode',
  'divisionId',
  'allowedDivisionIds',
  'allowedUserIds',
  'allowedPlayerIds',
  'allowedPlayerNames',
  'participantUserIds',
  'matchId',
];
const placeFields = ['divisionId', 'userId', 'leagueStatus', 'seasonRosterExit'];

/** People whose roles or places changed, and where this can change their access to channels. */
interface Moves {
  readonly people: Set<string>;
  /** Leagues in which the people's places changed. This doesn't affect archived channels. */
  readonly places: Set<string>;
  /** Leagues that the people joined or left as players. */
  readonly entered: Set<string>;
  /** Leagues in which the people's admin role changed. */
  readonly leagues: Set<string>;
  /** Clubs that the people joined or left as players. */
  readonly clubs: Set<string>;
  /** Clubs in which the people's access to every channel may have changed. */
  readonly runClubs: Set<string>;
}

/** Updates the rows that grant access to chat channels. New messages don't change them. */
export function keepChannelAccess(draft: Draft, changes: readonly DocumentChange[], { accounts }: RecordWorld): void {
  const rosters = new Rosters(draft, accounts);
  const changed = changedChannels(draft, changes);
  // While a row is pending, its channel only seems to have none.
  if (!draft.isSettled) return;
  const channels = [...changed].flatMap((id) => draft.get(`chats/${id}`) ?? []);
  const wanted = channels.flatMap((channel) => new ChannelPeople(draft, channel, rosters).rows());
  keepRows(draft, draft.find('chatChannelMemberships', { channelId: changed }), wanted);

  const moves = movesIn(draft, changes);
  if (moves.people.size > 0) keepRowsOfPeople(draft, moves, rosters, changed);
}

/** Updates the channel rows of people who have moved. `done` contains the channels whose rows are already up to date. */
function keepRowsOfPeople(draft: Draft, moves: Moves, rosters: Rosters, done: ReadonlySet<string>): void {
  const { people, entered, leagues, runClubs } = moves;
  const ofClubs = leaguesOfClubs(draft, runClubs).map(({ id }) => id);
  const managed = new Set([...leagues, ...ofClubs]);
  /** The leagues with which people gain or lose archived channels, too. */
  const left = new Set([...entered, ...managed]);
  // In earlier releases, admins had a row in each archived channel. The deploy deletes them, too many for one commit.
  const archived = [{ canManage: false }, ...lastingTypes.map((channelType) => ({ channelType }))];
  const known = joined(
    draft.find('chatChannelMemberships', { userId: people, channelStatus: 'active' }),
    ...(left.size > 0 ? archived : []).map((which) =>
      draft.find('chatChannelMemberships', { userId: people, channelStatus: 'archived', ...which }),
    ),
  );
  const channels = joined(channelsNear(draft, moves, managed, ofClubs), archivesOf(draft, people, left, known)).filter(
    ({ id }) => !done.has(id),
  );
  const near = new Set(channels.map(({ id }) => id));
  const audiences = channels.map((channel) => new ChannelPeople(draft, channel, rosters));
  // Wait until the disabled people are loaded. Otherwise the next line would read matches to check their access.
  if (!draft.isSettled) return;
  const wanted = audiences.flatMap((audience) => audience.rowsOf(people));
  keepRows(
    draft,
    known.filter(({ fields }) => near.has(text(fields['channelId']))),
    wanted,
  );
}

/** Updates the channel rows of the people who joined or left a match. */
export function keepChannelRowsOfMatch(
  draft: Draft,
  changes: readonly DocumentChange[],
  { accounts }: RecordWorld,
): void {
  for (const { before, after } of changesOf(changes, 'matches')) {
    if (!before || !after) continue;
    const [former, current] = [readersOfMatch(before.fields), readersOfMatch(after.fields)];
    const people = [...former, ...current].filter((userId) => former.includes(userId) !== current.includes(userId));
    const channel = people.length > 0 ? draft.get(channelPathOf(after)) : undefined;
    if (!channel) continue;
    const rows = people.flatMap((userId) => draft.get(`chatChannelMemberships/${channel.id}__${userId}`) ?? []);
    keepRows(draft, rows, new ChannelPeople(draft, channel, new Rosters(draft, accounts)).rowsOf(new Set(people)));
  }
}

/** Writes the wanted rows and removes all other stored ones. */
function keepRows(draft: Draft, stored: readonly StoredDocument[], wanted: readonly Fields[]): void {
  // While a query is pending, its rows only seem to be missing.
  if (!draft.isSettled) return;
  const earlier = new Map(stored.map((row) => [row.path, row]));
  for (const row of wanted) {
    const path = `chatChannelMemberships/${text(row['channelId'])}__${text(row['userId'])}`;
    const known = earlier.get(path);
    if (!known) draft.noteMissing(path);
    const preference = known ?? preferenceFor(draft, row);
    keep(draft, path, storedRecord({ ...row, level: levelIn(preference?.fields) }));
    earlier.delete(path);
  }
  for (const path of earlier.keys()) draft.remove(path);
}

function preferenceFor(draft: Draft, row: Fields): StoredDocument | undefined {
  const [channelId, userId] = [text(row['channelId']), text(row['userId'])];
  const preferences = draft.list(`users/${userId}/chatChannelPreferences`);
  const own = preferences.find(({ id }) => id === channelId);
  const former = own ? undefined : preferenceOfLastSeason(draft, row, preferences);
  // Also store it, because the app shows the level from here.
  if (former) {
    const path = `users/${userId}/chatChannelPreferences/${channelId}`;
    draft.noteMissing(path);
    draft.set(path, { ...former.fields, channelId });
  }
  return own ?? former;
}

/** Copies notification levels to the channel rows, so that a new message finds its recipients with one query. */
export function keepNotificationLevels(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, after } of changesOf(changes, 'users/chatChannelPreferences')) {
    const [, userId = '', , channelId = ''] = path.split('/');
    const row = draft.get(`chatChannelMemberships/${channelId}__${userId}`);
    if (!row) continue;
    const { updatedAt: _, ...fields } = row.fields;
    keep(draft, row.path, storedRecord({ ...fields, level: levelIn(after?.fields) }));
  }
}

/** Channels that need all of their rows rewritten. */
function changedChannels(draft: Draft, changes: readonly DocumentChange[]): ReadonlySet<string> {
  const touched = (...asked: [kind: string, ...fields: string[]]) =>
    changesOf(changes, ...asked).map(({ path }) => idOf(path));
  // The channels of a league move with it to another club.
  const leagues = touched('leagues', 'clubAccountId').filter((id) => draft.get(`leagues/${id}`));
  const moved = draft.find('chats', { leagueId: new Set(leagues) });
  // Channels can list a card before it has an account. The account then needs a row.
  const awaited = draft.find('chats', {
    allowedPlayerIds: new Having(touched('clubPlayers', 'userId', 'accountStatus')),
  });
  // The clearing after the deletion of a league removes the rows of its channels. With them, the commit is too large.
  const isCleared = ({ before, after }: DocumentChange) =>
    !after && !draft.get(`leagues/${text(before?.fields['leagueId'])}`);
  const channels = changesOf(changes, 'chats', ...accessFields).filter((change) => !isCleared(change));
  return new Set([
    ...channels.map(({ path }) => idOf(path)),
    ...createdIn(changes, 'messages').flatMap((message) => channelWithoutRows(draft, message)),
    ...[...moved, ...awaited].map(({ id }) => id),
  ]);
}

/** The event of a channel's first messages can arrive before that of the channel. Their pushes need its rows. */
function channelWithoutRows(draft: Draft, { fields }: StoredDocument): string[] {
  const { channelId, senderUserId, sequence } = fields;
  const isAmongFirst = Number(sequence) <= 10;
  return isAmongFirst && !draft.get(`chatChannelMemberships/${text(channelId)}__${text(senderUserId)}`)
    ? [text(channelId)]
    : [];
}

function movesIn(draft: Draft, changes: readonly DocumentChange[]): Moves {
  const moves: Moves = {
    people: new Set(),
    places: new Set(),
    entered: new Set(),
    leagues: new Set(),
    clubs: new Set(),
    runClubs: new Set(),
  };
  for (const change of changes) {
    const [, id = '', , innerId = ''] = change.path.split('/');
    const versions = versionsOf(change);
    const move = (to: Set<string>, where: (fields: Fields) => string, who = 'userId') => {
      for (const version of versions) {
        moves.people.add(text(version[who]));
        to.add(where(version));
      }
    };
    const leagueOf = (fields: Fields) => text(fields['leagueId']) || leagueIdOf(fields);
    switch (collectionNameOf(change.path)) {
      case 'leagueMembers':
        if (touches(change, 'role', 'status'))
          move(versions.every(({ role }) => role === 'player') ? moves.entered : moves.leagues, leagueOf);
        break;
      case 'divisionMembers':
        // A new place on a card also creates a `leagueMembers` row, which is handled above.
        if (touches(change, 'userId') && (change.before || !text(change.after?.fields['clubPlayerId'])))
          move(moves.entered, leagueOf);
        else if (touches(change, ...placeFields)) move(moves.places, leagueOf);
        break;
      case 'clubPlayers':
        if (!touches(change, 'clubId', 'userId', 'accountStatus')) break;
        // Admins, disabled players and unlinked accounts can gain or lose every channel of the club, others only the
        // channels that are open to the whole club or list them.
        move(
          isParted(change) || versions.some((card) => card['accountStatus'] === 'disabled' || isAdmin(draft, card))
            ? moves.runClubs
            : moves.clubs,
          ({ clubId }) => text(clubId),
        );
        break;
      case 'clubAccounts':
        if (touches(change, 'ownerUserId')) move(moves.runClubs, () => id, 'ownerUserId');
        break;
      case 'clubAccounts/members':
        if (!touches(change, 'role', 'status')) break;
        moves.people.add(innerId);
        moves.runClubs.add(id);
        break;
    }
  }
  moves.people.delete('');
  return moves;
}

const isParted = ({ before, after }: DocumentChange): boolean =>
  text(before?.fields['userId']) !== '' && before?.fields['userId'] !== after?.fields['userId'];

/** Whether the card's user is an admin of the club or of a league, also while the account is disabled. */
const isAdmin = (draft: Draft, { clubId, userId }: Fields): boolean =>
  text(userId) !== '' &&
  (draft.get(`clubAccounts/${text(clubId)}/members/${text(userId)}`) !== undefined ||
    draft.find('leagueMembers', { userId: text(userId), role: leagueAdminRoles }).length > 0);

/** The channels, also archived ones, of the people's matches and divisions in these leagues, and of their `rows`. */
function archivesOf(
  draft: Draft,
  people: ReadonlySet<string>,
  leagueIds: ReadonlySet<string>,
  rows: readonly StoredDocument[],
): StoredDocument[] {
  if (leagueIds.size === 0) return [];
  const known = rows.filter(
    ({ fields }) =>
      fields['channelStatus'] === 'archived' && texts(fields['leagueIds']).some((id) => leagueIds.has(id)),
  );
  const inDivision = (kind: string, of: (one: StoredDocument) => string) => (one: StoredDocument) => {
    const leagueId = leagueIdOf(one.fields);
    return leagueIds.has(leagueId) ? [`${leagueId}__${kind}__${of(one)}`] : [];
  };
  const ids = [
    ...known.map(({ fields }) => text(fields['channelId'])),
    ...draft.find('matches', { playerUserIds: new Having(people) }).flatMap(inDivision('match', ({ id }) => id)),
    ...draft
      .find('divisionMembers', { userId: people })
      .flatMap(inDivision('division', ({ fields }) => text(fields['divisionId']))),
  ];
  return [...new Set(ids)].flatMap((id) => draft.get(`chats/${id}`) ?? []);
}

/**
 * The active channels that people may gain or lose, and the archived ones that belong to no season. `wholeClubs` are all
 * leagues of the clubs in which every channel counts.
 */
function channelsNear(
  draft: Draft,
  { people, places, entered, clubs, runClubs }: Moves,
  managed: ReadonlySet<string>,
  wholeClubs: readonly string[],
): StoredDocument[] {
  const leaguesIn = (clubIds: ReadonlySet<string>) => new Set(leaguesOfClubs(draft, clubIds).map(({ id }) => id));
  const ofClubs = { leagueId: leaguesIn(clubs) };
  const sharing = leaguesIn(new Set([...managed, ...entered].map((id) => leagueClubId(draft, id))));
  const leagueIds = new Set([...managed, ...places, ...entered]);
  // Only leagues of the same club share channels, so the first search already finds those of a whole club.
  const shared = [...leagueIds].filter((id) => !wholeClubs.includes(id));
  return joined(
    draft.find('chats', { leagueId: leagueIds, status: 'active' }),
    draft.find('chats', { sharedLeagueIds: new Having(shared), status: 'active' }),
    // Two searches, because the hosted database would read all channels of the leagues for a list of types.
    ...lastingTypes.map((type) => draft.find('chats', { leagueId: sharing, type })),
    draft.find('chats', { ...ofClubs, type: 'global' }),
    draft.find('chats', { ...ofClubs, clubWideAccess: true }),
    draft.find('chats', { sharedGroupId: new Set([...clubs, ...runClubs].map((clubId) => `club:${clubId}`)) }),
    // A group can list accounts. They have access as long as they belong to the club.
    draft.find('chats', { allowedUserIds: new Having(people) }),
  );
}
