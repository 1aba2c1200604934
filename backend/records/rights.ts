import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminSectionPermissionRecord,
} from '../../src/app/core/rights/admin-permissions.rules';
import { groupedBy } from '../../src/app/core/tools/lists';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { text, texts, Timestamp, type Fields } from '../documents/values';
import { removeLater, type Surroundings } from '../removals/removals';
import { leagueAdminRoles, leagueClubId, leaguesOfClubs, opensClub, supportSessions } from '../rules/roles';
import { keepAccessTo } from './club-access';
import { keep, collectionNameOf, touches, versionsOf } from './changes';

interface League extends StoredDocument {
  readonly clubId: string;
}

/**
 * Updates `rights`: one row per user with all roles and permissions in clubs and leagues. Access rules read it, because
 * they can't run queries. When a club or league opens, this commit only updates the rows of its admins, and later
 * commits update all others. When it closes, all people lose access in this commit (up to `mostClosedAtOnce`).
 */
export function keepRights(draft: Draft, changes: readonly DocumentChange[]): void {
  const people = new Set<string>();
  /** Clubs whose admins need new rows. */
  const run = new Set<string>();
  const clubIds = new Set<string>();
  const leagueIds = new Set<string>();
  for (const change of changes) {
    const [, id = '', , innerId = ''] = change.path.split('/');
    switch (collectionNameOf(change.path)) {
      case 'users':
        if (touches(change, 'name')) people.add(id);
        break;
      case 'userClubAccess/clubs':
        if (touches(change, 'role', 'status')) people.add(id);
        break;
      case 'clubPlayers':
        if (touches(change, 'userId', 'clubId', 'accountStatus', 'displayName'))
          for (const card of versionsOf(change)) people.add(text(card['userId']));
        break;
      case 'leagueMembers':
        if (touches(change, 'role', 'status')) for (const row of versionsOf(change)) people.add(text(row['userId']));
        break;
      case supportSessions:
        for (const session of versionsOf(change)) people.add(text(session['actorUserId']));
        break;
      case 'clubAccounts':
        if (change.before && touches(change, 'name', 'slug', 'status', 'ownerUserId')) clubIds.add(id);
        break;
      case 'clubAccounts/settings':
        if (innerId === 'adminDashboard') run.add(id);
        break;
      case 'leagues': {
        if (!touches(change, 'clubAccountId', 'setupStatus')) break;
        for (const league of versionsOf(change)) run.add(text(league['clubAccountId']));
        if (change.before && touches(change, 'clubAccountId')) leagueIds.add(id);
      }
    }
  }
  if (run.size > 0) {
    for (const { id } of draft.find('rights', { runsClubIds: new Having(run) })) people.add(id);
    for (const { fields } of draft.find(supportSessions, { clubId: run, status: 'active' })) {
      people.add(text(fields['actorUserId']));
    }
  }
  writeRights(draft, people);
  if (clubIds.size + leagueIds.size === 0) return;
  close(draft, clubIds, leagueIds);
  const near = { clubIds: [...clubIds], leagueIds: [...leagueIds] };
  removeLater(draft, draft.newId(), { near, documents: [], folders: [] });
}

/** The number of rows that certainly fit into one commit. In larger clubs, later commits update the other rows. */
const mostClosedAtOnce = 1200;

/** Removes suspended clubs and deleted leagues from the stored rows, without recalculating the rows. */
function close(draft: Draft, clubIds: ReadonlySet<string>, leagueIds: ReadonlySet<string>): void {
  const closed = [...clubIds].filter((id) => draft.get(`clubAccounts/${id}`)?.fields['status'] === 'suspended');
  const closedLeagues = leaguesOfClubs(draft, new Set(closed)).map(({ id }) => id);
  const deleted = [...leagueIds].filter((id) => !draft.get(`leagues/${id}`));
  const gone = [...closedLeagues, ...deleted];
  const rows = joined(
    // Searches by `nearClubIds`, because `clubIds` doesn't include the clubs of players from older data, who are in a
    // league but have no card.
    draft.find('rights', { nearClubIds: new Having(closed) }),
    draft.find('rights', { leagueIds: new Having(deleted) }),
  );
  for (const { id, path, fields } of rows.slice(0, mostClosedAtOnce)) {
    const without = (name: string, ids: readonly string[]) => texts(fields[name]).filter((one) => !ids.includes(one));
    const withThese = (name: string, ids: readonly string[]) => [...new Set([...texts(fields[name]), ...ids])];
    draft.update(path, {
      clubIds: without('clubIds', closed),
      leagueIds: without('leagueIds', gone),
      runsLeagueIds: without('runsLeagueIds', gone),
      closedClubIds: withThese('closedClubIds', closed),
      closedLeagueIds: withThese('closedLeagueIds', closedLeagues),
    });
    // The user's app listens to this row, and so notices the suspension.
    for (const clubId of texts(fields['clubIds'])) {
      if (closed.includes(clubId)) draft.layOver(`userClubAccess/${id}/clubs/${clubId}`, { status: 'suspended' });
    }
  }
}

/**
 * Returns the steps that update the rows of all people after a change of their club or league. Finish each step for all
 * people before the next step: parallel commits must not write documents that the others query.
 */
export const stepsFor = ({
  clubIds,
}: Surroundings): readonly ((draft: Draft, people: ReadonlySet<string>) => void)[] => [
  ...(clubIds.length > 0 ? [(draft: Draft, people: ReadonlySet<string>) => keepAccessTo(draft, clubIds, people)] : []),
  writeRights,
];

/** Returns the users whose `rights` row contains one of these clubs or leagues, or a league of these clubs. */
export function peopleNear(draft: Draft, { clubIds, leagueIds }: Surroundings): string[] {
  const leagues = [...leagueIds, ...leaguesOfClubs(draft, new Set(clubIds)).map(({ id }) => id)];
  return joined(
    draft.find('rights', { nearClubIds: new Having(clubIds) }),
    // These lists also include the admins of a league and the people of a closed club.
    ...['leagueIds', 'closedLeagueIds', 'supportsLeagueIds'].map((name) =>
      draft.find('rights', { [name]: new Having(leagues) }),
    ),
  ).map(({ id }) => id);
}

export function writeRights(draft: Draft, named: ReadonlySet<string>): void {
  const people = new Set([...named].filter(Boolean));
  const ofEach = (found: readonly StoredDocument[], name: string) =>
    groupedBy(found, ({ fields }) => text(fields[name]));
  // One query for all users: a thousand separate queries take a minute.
  const cards = ofEach(draft.find('clubPlayers', { userId: people }), 'userId');
  const rows = ofEach(draft.find('leagueMembers', { userId: people }), 'userId');
  const sessions = ofEach(draft.find(supportSessions, { actorUserId: people, status: 'active' }), 'actorUserId');
  for (const userId of people) {
    const person = {
      userId,
      cards: cards.get(userId) ?? [],
      rows: rows.get(userId) ?? [],
      sessions: sessions.get(userId) ?? [],
    };
    const path = `rights/${userId}`;
    const { names, quietUntil, noFilesUntil } = draft.get(path)?.fields ?? {};
    keep(draft, path, {
      ...rightsOf(draft, person),
      names: namesAfter(texts(names), [draft.get(`users/${userId}`), ...person.cards]),
      ...(quietUntil !== undefined && { quietUntil }),
      ...(noFilesUntil !== undefined && { noFilesUntil }),
    });
  }
}

const mostNames = 20;

/** Current and former names from profile and cards, because other devices can still send messages with an old name. */
function namesAfter(earlier: readonly string[], sources: readonly (StoredDocument | undefined)[]): string[] {
  const current = sources.map((source) => text(source?.fields['name'] ?? source?.fields['displayName']).trim());
  return [...new Set([...current, ...earlier])].filter(Boolean).slice(0, mostNames);
}

interface Person {
  readonly userId: string;
  /** The user's cards in all clubs, in any status. */
  readonly cards: readonly StoredDocument[];
  readonly rows: readonly StoredDocument[];
  /** Active support sessions of platform staff. */
  readonly sessions: readonly StoredDocument[];
}

/** The leagues of all clubs that the user plays in, has a role in or supports. */
function leaguesNear(draft: Draft, { userId, rows, sessions }: Person): readonly League[] {
  const near = new Set([
    ...rows.map(({ fields }) => leagueClubId(draft, text(fields['leagueId']))),
    ...draft.list(`userClubAccess/${userId}/clubs`).map(({ id }) => id),
    ...sessions.map(({ fields }) => text(fields['clubId'])),
  ]);
  near.delete('');
  return leaguesOfClubs(draft, near).map((league) => ({ ...league, clubId: text(league.fields['clubAccountId']) }));
}

const clubOfCard = ({ fields }: StoredDocument): string => text(fields['clubId']);

function rightsOf(draft: Draft, person: Person): Fields {
  const { userId, cards } = person;
  const near = leaguesNear(draft, person);
  const known = draft.list(`userClubAccess/${userId}/clubs`);
  const rowIn = (league: League) => person.rows.find(({ id }) => id === `${league.id}__${userId}`)?.fields;
  const knownIds = known.map(({ id }) => id);
  const playedClubIds = near.filter(rowIn).map(({ clubId }) => clubId);
  // Only the platform's support can access a suspended club.
  const closed = new Set(
    [...knownIds, ...playedClubIds].filter(
      (clubId) => draft.get(`clubAccounts/${clubId}`)?.fields['status'] === 'suspended',
    ),
  );
  const disabledIn = new Set(known.filter(({ fields }) => !opensClub(fields)).map(({ id }) => id));
  const clubs = known.filter(({ id }) => !closed.has(id) && !disabledIn.has(id));
  const leagues = near.filter(({ clubId }) => !closed.has(clubId));
  const idsWhere = (matches: (club: Fields) => boolean) =>
    clubs.filter(({ fields }) => matches(fields)).map(({ id }) => id);
  const clubIds = clubs.map(({ id }) => id);
  const ownsClubIds = idsWhere(({ role }) => role === 'club_owner');
  const runsClubIds = [...ownsClubIds, ...idsWhere(({ role }) => role === 'club_admin')];

  const rows = leagues.flatMap((league) => {
    const row = rowIn(league);
    return row?.['status'] === 'active' && !disabledIn.has(league.clubId)
      ? { league, isAdmin: leagueAdminRoles.has(text(row['role'])) }
      : [];
  });
  const runs = leagues.filter(
    (league) => runsClubIds.includes(league.clubId) || rows.some((row) => row.league === league && row.isAdmin),
  );
  const ofClub = (clubId: string) => leagues.filter((league) => league.clubId === clubId);
  const support = supportOf(draft, person.sessions);
  const idsOf = (wanted: string) => near.filter(({ clubId }) => clubId === wanted).map(({ id }) => id);

  const cardClubIds = cards.map(clubOfCard);
  // A club can disable a card with any email address. That alone must not let its admins read the user's profile.
  const joinedIds = knownIds.filter((id) => !disabledIn.has(id) || playedClubIds.includes(id));
  return {
    clubIds,
    knownClubIds: [...new Set([...joinedIds, ...cardClubIds])],
    /** Also includes the clubs of players from older data, who are in a league but have no card. */
    nearClubIds: [...new Set([...knownIds, ...cardClubIds, ...playedClubIds])],
    disabledClubIds: [...disabledIn],
    leagueIds: rows.map(({ league }) => league.id),
    runsClubIds,
    runsLeagueIds: runs.map(({ id }) => id),
    // League admins without a role in the club have no access to the dashboard.
    may: Object.fromEntries(
      runsClubIds.map((clubId) => [
        clubId,
        ownsClubIds.includes(clubId) ? ownerPermissions : permissionsIn(draft, userId, clubId, ofClub(clubId)),
      ]),
    ),
    leaguesOf: Object.fromEntries(
      [...runsClubIds, ...Object.keys(support.supports)].map((clubId) => [clubId, idsOf(clubId)]),
    ),
    closedClubIds: [...closed],
    closedLeagueIds: near.filter(({ clubId }) => closed.has(clubId) || disabledIn.has(clubId)).map(({ id }) => id),
    ...support,
    supportsLeagueIds: Object.keys(support.supports).flatMap(idsOf),
  };
}

/** All permissions. Only owners have "roles", which allows them to appoint admins. */
const ownerPermissions: readonly string[] = [
  ...Object.keys({ ...getDefaultLeagueAdminPermissions(), ...getDefaultLeagueAdminActionPermissions() }),
  'roles',
];

/** The permissions that the owner has given to the other admins. */
function adminPermissions(settings: Fields | undefined): string[] {
  const sections = normalizeLeagueAdminSectionPermissionRecord(settings?.['sections']);
  const actions = normalizeLeagueAdminActionPermissionRecord(settings?.['actions'], sections);
  return Object.entries({ ...sections, ...actions }).flatMap(([name, isOn]) => (isOn ? name : []));
}

function permissionsIn(draft: Draft, userId: string, clubId: string, leagues: readonly League[]): string[] {
  const permissions = adminPermissions(draft.get(`clubAccounts/${clubId}/settings/adminDashboard`)?.fields);
  // Any admin can set up the club's first league, and finish a setup of their own.
  const isBeginning = leagues.every(
    ({ fields }) =>
      fields['createdBy'] === userId && !['calendar_ready', 'active'].includes(text(fields['setupStatus'])),
  );
  return isBeginning ? [...new Set([...permissions, 'setup'])] : permissions;
}

/** The clubs that the user can access as platform support, each until its session expires. */
function supportOf(draft: Draft, stored: readonly StoredDocument[]) {
  const now = draft.now.toISOString();
  const sessions = stored
    .map(({ fields }) => fields)
    .filter(({ expiresAt }) => text(expiresAt) > now)
    .sort((a, b) => text(a['expiresAt']).localeCompare(text(b['expiresAt'])));
  const endOf = (session: Fields) => Timestamp.at(new Date(text(session['expiresAt'])));
  const [first] = sessions;
  return {
    supports: Object.fromEntries(sessions.map((session) => [text(session['clubId']), endOf(session)])),
    ...(first && { supportsUntil: endOf(first) }),
  };
}
