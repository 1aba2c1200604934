import type { Draft } from '../documents/documents';
import { Beginning } from '../documents/search';
import { isFields, text, texts, type Fields } from '../documents/values';
import { clubAdmins } from '../rules/roles';
import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import { placementOf } from './league-places';

/** The people of one league, by what opens a chat channel to them. */
export interface LeagueRoster {
  readonly people: Set<string>;
  readonly admins: Set<string>;
  readonly byDivision: Map<string, Set<string>>;
  /** More than one person can bear a name. */
  readonly byName: Map<string, Set<string>>;
}

export interface ClubRoster {
  readonly admins: readonly string[];
  readonly players: readonly string[];
}

export const readClubRoster = (draft: Draft, clubId: string): ClubRoster => ({
  admins: clubAdmins(draft, clubId),
  players: draft.find('clubPlayers', { clubId, accountStatus: 'active' }).map(({ fields }) => text(fields['userId'])),
});

/** As the app compares names: without accents, case, a leading at sign and extra white space. */
export const nameKey = (name: string): string =>
  name.trim().toLowerCase().normalize('NFD').replace(/\p{M}/gu, '').replace(/^@+/, '').replace(/\s+/g, ' ');

/** Reads the rosters of these leagues at one go. Only people with an account are in them. */
export function readRosters(
  draft: Draft,
  leagueIds: Iterable<string>,
  hasAccount: (userId: string) => boolean,
): ReadonlyMap<string, LeagueRoster> {
  const rosters = new Map<string, LeagueRoster>();
  for (const leagueId of leagueIds) {
    rosters.set(leagueId, { people: new Set(), admins: new Set(), byDivision: new Map(), byName: new Map() });
  }

  const disabled = new Set<string>();
  for (const { fields } of draft.find('leagueMembers', { leagueId: new Set(rosters.keys()) })) {
    const [leagueId, userId] = [text(fields['leagueId']), text(fields['userId'])];
    const roster = rosters.get(leagueId);
    if (!roster || !hasAccount(userId)) continue;
    if ((fields['status'] ?? 'active') !== 'active') disabled.add(`${leagueId}__${userId}`);
    else {
      roster.people.add(userId);
      if (fields['role'] === 'league_admin' || fields['role'] === 'super_admin') roster.admins.add(userId);
    }
  }

  const places = [...rosters.keys()].flatMap((leagueId) =>
    draft.find('divisionMembers', { divisionId: new Beginning(`${leagueId}-season-`) }),
  );
  for (const { fields } of places) {
    const [divisionId, userId] = [text(fields['divisionId']), text(fields['userId'])];
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    const roster = rosters.get(leagueId);
    if (!roster || !hasAccount(userId) || disabled.has(`${leagueId}__${userId}`)) continue;
    for (const name of namesOf(fields)) addTo(roster.byName, name, userId);
    if (!placementOf(fields)) continue;
    // Who has left the season's roster keeps a place in the league, not in the division.
    if (!isFields(fields['seasonRosterExit'])) addTo(roster.byDivision, divisionId, userId);
    // Players with a card have a row of their own, which goes when they leave the league.
    if (!text(fields['clubPlayerId'])) roster.people.add(userId);
  }
  return rosters;
}

/** Channels keep the names under which people played, so old ones count too. Anybody can take any nickname. */
const namesOf = ({ displayName, email, formerNames }: Fields): string[] =>
  [text(displayName), text(email), ...texts(formerNames)].map(nameKey).filter(Boolean);

function addTo(groups: Map<string, Set<string>>, key: string, userId: string): void {
  groups.set(key, (groups.get(key) ?? new Set()).add(userId));
}
