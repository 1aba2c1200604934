import {
  getDefaultLeagueAdminActionPermissions,
  getDefaultLeagueAdminPermissions,
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminSectionPermissionRecord,
} from '../../src/app/core/rights/admin-permissions.rules';
import { groupedBy } from '../../src/app/core/tools/lists';
import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { Having, joined } from '../documents/search';
import { isFields, text, Timestamp, type Fields } from '../documents/values';
import { clubIdOf, leagueClubId, leaguesOfClubs, opensClub, supportSessions } from '../rules/roles';
import { keep, kindOf, touches, versionsOf } from './changes';

interface League extends StoredDocument {
  readonly clubId: string;
}

/**
 * Keeps one row for each person, in `rights`, of what they are to clubs and leagues. Access rules can't search, so this
 * is where they look.
 */
export function keepRights(draft: Draft, changes: readonly DocumentChange[]): void {
  const people = new Set<string>();
  const clubs = new Set<string>();
  for (const change of changes) {
    const [, id = '', , innerId = ''] = change.path.split('/');
    switch (kindOf(change.path)) {
      case 'users':
        if (!change.before || !change.after) people.add(id);
        break;
      case 'userClubAccess/clubs':
        people.add(id);
        break;
      case 'clubPlayers':
        if (touches(change, 'userId', 'clubId', 'accountStatus'))
          for (const card of versionsOf(change)) people.add(text(card['userId']));
        break;
      case 'leagueMembers':
        if (touches(change, 'role', 'status')) for (const row of versionsOf(change)) people.add(text(row['userId']));
        break;
      case supportSessions:
        for (const session of versionsOf(change)) people.add(text(session['actorUserId']));
        break;
      case 'clubAccounts':
        if (touches(change, 'status')) clubs.add(id);
        break;
      case 'clubAccounts/settings':
        if (innerId === 'adminDashboard') clubs.add(id);
        break;
      case 'leagues':
        if (!touches(change, 'clubAccountId', 'clubId', 'accountId', 'setupStatus', 'adminDashboardSettings')) break;
        for (const league of versionsOf(change)) clubs.add(clubIdOf(league));
    }
  }
  if (people.size + clubs.size > 0) writeRights(draft, people, clubs);
}

/** Writes the row of one person anew, also when there is none yet. */
export const refreshRights = (draft: Draft, userId: string): void => writeRights(draft, new Set([userId]));

function writeRights(draft: Draft, named: ReadonlySet<string>, clubs: ReadonlySet<string> = new Set()): void {
  const people = new Set([...named, ...(clubs.size > 0 ? peopleOf(draft, clubs) : [])].filter(Boolean));
  const cards = cardsOf(draft, people);
  for (const userId of people) {
    keep(draft, `rights/${userId}`, rightsOf(draft, userId, leaguesNear(draft, userId), cards.get(userId) ?? []));
  }
}

/** The leagues of all clubs that the person has to do with. */
function leaguesNear(draft: Draft, userId: string): readonly League[] {
  const rows = draft
    .find('leagueMembers', { userId })
    .map(({ fields }) => leagueClubId(draft, text(fields['leagueId'])));
  const clubs = draft.list(`userClubAccess/${userId}/clubs`).map(({ id }) => id);
  const supported = draft
    .find(supportSessions, { actorUserId: userId, status: 'active' })
    .map(({ fields }) => text(fields['clubId']));
  const near = new Set([...rows, ...clubs, ...supported].filter(Boolean));
  return leaguesOfClubs(draft, near).map((league) => ({ ...league, clubId: clubIdOf(league.fields) }));
}

/** The cards of each person, in use or not. */
const cardsOf = (draft: Draft, people: ReadonlySet<string>): ReadonlyMap<string, readonly StoredDocument[]> =>
  groupedBy(draft.find('clubPlayers', { userId: people }), ({ fields }) => text(fields['userId']));

const clubOfCard = ({ fields }: StoredDocument): string => text(fields['clubId']);

/** Whose rights name the clubs, or leagues of theirs. */
function peopleOf(draft: Draft, clubs: ReadonlySet<string>): string[] {
  const leagues = leaguesOfClubs(draft, clubs).map(({ id }) => id);
  return joined(
    draft.find('rights', { clubIds: new Having([...clubs]) }),
    draft.find('rights', { closedClubIds: new Having([...clubs]) }),
    draft.find('rights', { leagueIds: new Having(leagues) }),
  ).map(({ id }) => id);
}

function rightsOf(draft: Draft, userId: string, near: readonly League[], cards: readonly StoredDocument[]): Fields {
  const known = draft.list(`userClubAccess/${userId}/clubs`);
  // A suspended club is closed to everybody but the platform's support.
  const rowIn = ({ id }: League) => draft.get(`leagueMembers/${id}__${userId}`)?.fields;
  const closed = new Set(
    [...known.map(({ id }) => id), ...near.filter(rowIn).map(({ clubId }) => clubId)].filter(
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
      ? { league, isAdmin: ['super_admin', 'league_admin'].includes(text(row['role'])) }
      : [];
  });
  const runs = leagues.filter(
    (league) => runsClubIds.includes(league.clubId) || rows.some((row) => row.league === league && row.isAdmin),
  );
  const ofClub = (clubId: string) => leagues.filter((league) => league.clubId === clubId);

  return {
    clubIds,
    knownClubIds: [...new Set([...known.map(({ id }) => id), ...cards.map(clubOfCard)])],
    /** Where the club has disabled the account: nothing there is for them. */
    disabledClubIds: [...disabledIn],
    leagueIds: rows.map(({ league }) => league.id),
    runsClubIds,
    runsLeagueIds: runs.map(({ id }) => id),
    // Whoever runs a league by its own row alone has no part in the dashboard.
    may: Object.fromEntries(
      runsClubIds.map((clubId) => [
        clubId,
        ownsClubIds.includes(clubId) ? ownerPermissions : permissionsIn(draft, userId, clubId, ofClub(clubId)),
      ]),
    ),
    leaguesOf: Object.fromEntries(runsClubIds.map((clubId) => [clubId, ofClub(clubId).map(({ id }) => id)])),
    closedClubIds: [...closed],
    closedLeagueIds: near.filter(({ clubId }) => closed.has(clubId)).map(({ id }) => id),
    ...supportOf(draft, userId, (clubId) => near.filter((league) => league.clubId === clubId)),
  };
}

/** Owners may do everything. Who else runs the club is theirs alone to say: "roles". */
const ownerPermissions: readonly string[] = [
  ...Object.keys({ ...getDefaultLeagueAdminPermissions(), ...getDefaultLeagueAdminActionPermissions() }),
  'roles',
];

/** What the other admins may use, as the owner has decided. */
function adminPermissions(settings: Fields | undefined): string[] {
  const sections = normalizeLeagueAdminSectionPermissionRecord(settings?.['sections']);
  const actions = normalizeLeagueAdminActionPermissionRecord(settings?.['actions'], sections);
  return Object.entries({ ...sections, ...actions }).flatMap(([name, isOn]) => (isOn ? name : []));
}

function permissionsIn(draft: Draft, userId: string, clubId: string, leagues: readonly League[]): string[] {
  const older = leagues.map(({ fields }) => fields['adminDashboardSettings']).find(isFields);
  const permissions = adminPermissions(draft.get(`clubAccounts/${clubId}/settings/adminDashboard`)?.fields ?? older);
  // Anybody who runs a club may set up its first league, and finish what they have begun.
  const isBeginning = leagues.every(
    ({ fields }) =>
      fields['createdBy'] === userId && !['calendar_ready', 'active'].includes(text(fields['setupStatus'])),
  );
  return isBeginning ? [...new Set([...permissions, 'setup'])] : permissions;
}

/** The clubs that the person looks after for the platform, each until its session ends. */
function supportOf(draft: Draft, userId: string, leaguesOf: (clubId: string) => readonly League[]): Fields {
  const now = draft.now.toISOString();
  const sessions = draft
    .find(supportSessions, { actorUserId: userId, status: 'active' })
    .map(({ fields }) => fields)
    .filter(({ expiresAt }) => text(expiresAt) > now)
    .sort((a, b) => text(a['expiresAt']).localeCompare(text(b['expiresAt'])));
  const endOf = (session: Fields) => Timestamp.at(new Date(text(session['expiresAt'])));
  const [first] = sessions;
  return {
    supports: Object.fromEntries(sessions.map((session) => [text(session['clubId']), endOf(session)])),
    supportsLeagueIds: sessions.flatMap(({ clubId }) => leaguesOf(text(clubId)).map(({ id }) => id)),
    ...(first && { supportsUntil: endOf(first) }),
  };
}
