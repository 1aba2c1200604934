import { getLeagueIdFromDivisionId } from '../../src/app/core/names/competition-id.rules';
import type { Draft } from '../documents/documents';
import { Beginning } from '../documents/search';
import { isFields, text, texts, type Fields } from '../documents/values';
import { clubAdmins, clubRole, holderOf } from '../rules/roles';
import { placementOf } from './league-places';

/** As the app compares names: without accents, case, a leading at sign and extra white space. */
export const nameKey = (name: string): string =>
  name.trim().toLowerCase().normalize('NFD').replace(/\p{M}/gu, '').replace(/^@+/, '').replace(/\s+/g, ' ');

/** Channels keep the names under which people played, so old ones count too. Anybody can take any nickname. */
const namesOf = ({ displayName, email, formerNames }: Fields): string[] =>
  [text(displayName), text(email), ...texts(formerNames)].map(nameKey).filter(Boolean);

/**
 * Whom a name means that several people in a league bear. Players call themselves as they like; what stands on a card only
 * admins write.
 */
export function ownersOf(draft: Draft, name: string, places: readonly Fields[]): readonly Fields[] {
  const people = new Set(places.map(({ clubPlayerId, userId }) => text(clubPlayerId) || text(userId)));
  if (people.size < 2) return places;
  const owners = places.filter((place) => nameKey(nameOnCard(draft, place)) === nameKey(name));
  return owners.length > 0 ? owners : places;
}

const nameOnCard = (draft: Draft, { clubPlayerId }: Fields): string =>
  text(clubPlayerId) && text(draft.get(`clubPlayers/${text(clubPlayerId)}`)?.fields['displayName']);

/** Older places have no card, and an address is only taken over by whoever has it. */
const isNamedByClub = (draft: Draft, place: Fields, name: string): boolean =>
  !text(place['clubPlayerId']) ||
  [nameOnCard(draft, place), text(place['email'])].some((own) => nameKey(own) === nameKey(name));

const isActive = ({ status }: Fields): boolean => (status ?? 'active') === 'active';

/** Works each answer out once. */
class Answers<Answer> {
  private readonly known = new Map<string, Answer>();
  constructor(private readonly work: (key: string) => Answer) {}

  get(key: string): Answer {
    const known = this.known.get(key) ?? this.work(key);
    this.known.set(key, known);
    return known;
  }

  /** Only what has been worked out before. */
  peek(key: string): Answer | undefined {
    return this.known.get(key);
  }
}

/**
 * Who the people of clubs and leagues are, by what opens a chat channel to them. Questions about one person read that
 * person's documents alone, unless the list of all is there already.
 */
export class Rosters {
  constructor(
    private readonly draft: Draft,
    readonly hasAccount: (userId: string) => boolean,
  ) {}

  readonly clubAdmins = new Answers((clubId) => clubAdmins(this.draft, clubId));
  readonly clubPlayers = new Answers((clubId) => this.cards({ clubId }).map(({ userId }) => text(userId)));
  /** Whose accounts the club has disabled: no channel is for them, whatever else it or the league says. */
  readonly disabledPeople = new Answers(
    (clubId): ReadonlySet<string> =>
      new Set(this.fieldsOf('clubPlayers', { clubId, accountStatus: 'disabled' }).map(holderOf)),
  );
  readonly leagueAdmins = new Answers((leagueId) =>
    this.rows({ leagueId, role: new Set(['league_admin', 'super_admin']) }).map(({ userId }) => text(userId)),
  );
  /** Everybody in the league. */
  readonly leaguePeople = new Answers((leagueId): ReadonlySet<string> => {
    const places = this.placesIn.get(leagueId).filter((place) => this.bringsIn(place));
    return new Set([...this.rows({ leagueId }), ...places].map(({ userId }) => text(userId)));
  });
  readonly divisionPlayers = new Answers((divisionId) =>
    this.members.get(divisionId).flatMap((place) => (this.playsIn(place, divisionId) ? text(place['userId']) : [])),
  );

  runsClub(clubId: string, userId: string): boolean {
    return ['club_owner', 'club_admin'].includes(clubRole(this.draft, clubId, userId));
  }

  hasCard(clubId: string, userId: string): boolean {
    const players = this.clubPlayers.peek(clubId);
    return players ? players.includes(userId) : this.cards({ userId }).some((card) => card['clubId'] === clubId);
  }

  runsLeague(leagueId: string, userId: string): boolean {
    const admins = this.leagueAdmins.peek(leagueId);
    if (admins) return admins.includes(userId);
    const row = this.rowOf(leagueId, userId);
    return row !== undefined && isActive(row) && ['league_admin', 'super_admin'].includes(text(row['role']));
  }

  isInLeague(leagueId: string, userId: string): boolean {
    const people = this.leaguePeople.peek(leagueId);
    if (people) return people.has(userId);
    const row = this.rowOf(leagueId, userId);
    const isHere = ({ divisionId }: Fields) => getLeagueIdFromDivisionId(text(divisionId)) === leagueId;
    return row ? isActive(row) : this.placesOf.get(userId).some((place) => isHere(place) && this.bringsIn(place));
  }

  isInDivision(divisionId: string, userId: string): boolean {
    const players = this.divisionPlayers.peek(divisionId);
    if (players) return players.includes(userId);
    return this.placesOf.get(userId).some((place) => this.playsIn(place, divisionId));
  }

  bearsOneOf(userId: string, names: readonly string[]): boolean {
    const keys = names.map(nameKey);
    return (
      keys.length > 0 && this.placesOf.get(userId).some((place) => namesOf(place).some((name) => keys.includes(name)))
    );
  }

  /**
   * Who is meant by these names in a channel. One that two people bear, or somebody without an account, means nobody.
   * Most names are those of the channel's own division and of people whom it names anyway: only others need the league.
   */
  bearersOf(
    names: readonly string[],
    near: { divisionId: string; userIds: readonly string[] },
    leagueIds: readonly string[],
  ) {
    if (names.length === 0) return [];
    const division = near.divisionId ? this.members.get(near.divisionId) : [];
    const others = near.userIds.filter((userId) => division.every((place) => place['userId'] !== userId));
    const known = [...division, ...others.flatMap((userId) => this.placesOf.get(userId))];
    // The league is asked only about names that are certain not to be near.
    if (!this.draft.isSettled) return [];
    return names.flatMap((name) => {
      const bears = (place: Fields) => namesOf(place).includes(nameKey(name));
      // From afar nobody comes in by a name of their own choice.
      const found = known.some(bears)
        ? known
        : leagueIds.flatMap((leagueId) =>
            this.placesIn.get(leagueId).filter((place) => bears(place) && isNamedByClub(this.draft, place, name)),
          );
      const places = found.filter((place) => bears(place) && !this.isDisabled(place));
      const bearers = ownersOf(this.draft, name, places).map(({ userId }) => text(userId));
      const [bearer, ...more] = new Set(bearers.filter(this.hasAccount));
      return bearer !== undefined && more.length === 0 ? [bearer] : [];
    });
  }

  /** Everybody in the league who bears one of their names. */
  namesakesOf(people: readonly Fields[], leagueId: string): string[] {
    const names = new Set(people.flatMap(namesOf));
    const places = this.placesIn.get(leagueId).filter((place) => namesOf(place).some((name) => names.has(name)));
    return places.map(({ userId }) => text(userId));
  }

  private readonly placesIn = new Answers((leagueId) =>
    this.fieldsOf('divisionMembers', { divisionId: new Beginning(`${leagueId}-season-`) }),
  );
  private readonly members = new Answers((divisionId) => this.fieldsOf('divisionMembers', { divisionId }));
  private readonly placesOf = new Answers((userId) => (userId ? this.fieldsOf('divisionMembers', { userId }) : []));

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

  /** Players with a card have a row of their own, which goes when they leave the league. */
  private bringsIn(place: Fields): boolean {
    return !text(place['clubPlayerId']) && placementOf(place) !== undefined && !this.isDisabled(place);
  }

  /** Who has left the season's roster keeps a place in the league, not in the division. */
  private playsIn(place: Fields, divisionId: string): boolean {
    const isThere = place['divisionId'] === divisionId && placementOf(place) !== undefined;
    return isThere && !isFields(place['seasonRosterExit']) && !this.isDisabled(place);
  }

  private isDisabled({ divisionId, userId }: Fields): boolean {
    const row = this.rowOf(getLeagueIdFromDivisionId(text(divisionId)), text(userId));
    return row !== undefined && !isActive(row);
  }
}
