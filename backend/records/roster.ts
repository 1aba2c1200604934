import type { Draft } from '../documents/documents';
import { Beginning } from '../documents/search';
import { isFields, text, type Fields } from '../documents/values';
import {
  clubAdmins,
  clubIdOf,
  clubRole,
  holderOf,
  isOfClub,
  leagueAdminRoles,
  leagueIdOf,
  runsClubAs,
} from '../rules/roles';
import { placementOf } from './league-places';
import type { KnownAccounts } from './record-world';

const isActive = ({ status }: Fields): boolean => status === 'active';

class Cache<Value> {
  private readonly known = new Map<string, Value>();
  constructor(private readonly calculate: (key: string) => Value) {}

  get(key: string): Value {
    const known = this.known.get(key) ?? this.calculate(key);
    this.known.set(key, known);
    return known;
  }

  peek(key: string): Value | undefined {
    return this.known.get(key);
  }
}

/**
 * The people of clubs and leagues, by the roles that give access to chat channels. Checks of one person read only that
 * person's documents, unless the full list is already cached.
 */
export class Rosters {
  constructor(
    private readonly draft: Draft,
    private readonly accounts: KnownAccounts,
  ) {}

  readonly clubAdmins = new Cache((clubId) => clubAdmins(this.draft, clubId));
  readonly clubPlayers = new Cache((clubId) => this.cards({ clubId }).map(({ userId }) => text(userId)));
  /** Accounts that the club has disabled. They have no access to any channel. */
  readonly disabledPeople = new Cache(
    (clubId): ReadonlySet<string> =>
      new Set(this.fieldsOf('clubPlayers', { clubId, accountStatus: 'disabled' }).map(holderOf)),
  );
  readonly leagueAdmins = new Cache((leagueId) =>
    this.rows({ leagueId, role: leagueAdminRoles }).map(({ userId }) => text(userId)),
  );
  readonly leaguePeople = new Cache((leagueId): ReadonlySet<string> => {
    const places = this.placesIn.get(leagueId).filter((place) => this.bringsIn(place));
    return new Set([...this.rows({ leagueId }), ...places].map(({ userId }) => text(userId)));
  });
  readonly divisionPlayers = new Cache((divisionId) =>
    this.members.get(divisionId).flatMap((place) => (this.playsIn(place, divisionId) ? text(place['userId']) : [])),
  );

  hasAccount(userId: string): boolean {
    return this.accounts.get(userId) !== undefined;
  }

  runsClub(clubId: string, userId: string): boolean {
    return runsClubAs(clubRole(this.draft, clubId, userId));
  }

  hasCard(clubId: string, userId: string): boolean {
    const players = this.clubPlayers.peek(clubId);
    return players ? players.includes(userId) : this.cards({ userId }).some((card) => card['clubId'] === clubId);
  }

  runsLeague(leagueId: string, userId: string): boolean {
    const admins = this.leagueAdmins.peek(leagueId);
    if (admins) return admins.includes(userId);
    const row = this.rowOf(leagueId, userId);
    return row !== undefined && isActive(row) && leagueAdminRoles.has(text(row['role']));
  }

  isInLeague(leagueId: string, userId: string): boolean {
    const people = this.leaguePeople.peek(leagueId);
    if (people) return people.has(userId);
    const row = this.rowOf(leagueId, userId);
    if (row) return isActive(row);
    return this.placesOf.get(userId).some((place) => leagueIdOf(place) === leagueId && this.bringsIn(place));
  }

  isInDivision(divisionId: string, userId: string): boolean {
    const players = this.divisionPlayers.peek(divisionId);
    if (players) return players.includes(userId);
    return this.placesOf.get(userId).some((place) => this.playsIn(place, divisionId));
  }

  /** The places in a league's current season. In earlier ones, all players have cards, and so `leagueMembers` rows. */
  private readonly placesIn = new Cache((leagueId) =>
    this.draft
      .find('seasons', { leagueId, status: 'active' })
      .flatMap(({ id }) => this.fieldsOf('divisionMembers', { divisionId: new Beginning(`${id}-`) })),
  );
  private readonly members = new Cache((divisionId) => this.fieldsOf('divisionMembers', { divisionId }));
  private readonly placesOf = new Cache((userId) => (userId ? this.fieldsOf('divisionMembers', { userId }) : []));

  private readonly fieldsOf = (...asked: Parameters<Draft['find']>): Fields[] =>
    this.draft.find(...asked).map(({ fields }) => fields);

  private cards(wanted: { clubId: string } | { userId: string }): Fields[] {
    return this.fieldsOf('clubPlayers', { ...wanted, accountStatus: 'active' });
  }

  private rows(wanted: Parameters<Draft['find']>[1]): Fields[] {
    return this.fieldsOf('leagueMembers', wanted).filter(isActive);
  }

  private rowOf(leagueId: string, userId: string): Fields | undefined {
    return this.draft.get(`leagueMembers/${leagueId}__${userId}`)?.fields;
  }

  /** Whether a place alone puts its player in the league. Players with a card need a `leagueMembers` row instead. */
  private bringsIn(place: Fields): boolean {
    return !text(place['clubPlayerId']) && placementOf(place) !== undefined && this.isLetIn(place);
  }

  /**
   * Whether a place puts its player in the division. Players who have left the season's roster stay only in the league.
   */
  private playsIn(place: Fields, divisionId: string): boolean {
    const isThere = place['divisionId'] === divisionId && placementOf(place) !== undefined;
    return isThere && !isFields(place['seasonRosterExit']) && this.isLetIn(place);
  }

  /**
   * Whether a place counts. It can contain any account, but the account must be in the club and not disabled in the
   * league.
   */
  private isLetIn(place: Fields): boolean {
    const userId = text(place['userId']);
    const row = this.rowOf(leagueIdOf(place), userId);
    return row ? isActive(row) : isOfClub(this.draft, clubIdOf(this.draft, place), userId);
  }
}
