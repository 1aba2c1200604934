import type { StoredFields } from '../document';
import { fieldsOf, flag, text, texts } from '../stored-values';

/** What the members of a club may see of each other. The divisions are those of the latest seasons. */
export interface ClubPerson {
  readonly name: string;
  readonly nickname: string;
  readonly avatarUrl: string;
  readonly leagueIds: readonly string[];
  readonly runsLeagueIds: readonly string[];
  readonly runsClub: boolean;
  readonly divisionIds: readonly string[];
  /** The player cards of the account. */
  readonly cardIds: readonly string[];
}

/** The people of a club by account id. The server maintains one document per club. */
export type ClubPeople = ReadonlyMap<string, ClubPerson>;

/** People who have left the club are stored as null. */
export const mapClubPeople = (stored: StoredFields): ClubPeople =>
  new Map(
    Object.entries(stored).flatMap(([userId, value]) => {
      const person = fieldsOf(value);
      return person ? [[userId, mapClubPerson(person)] as const] : [];
    }),
  );

export const mapClubPerson = (stored: StoredFields): ClubPerson => ({
  name: text(stored['name']),
  nickname: text(stored['nickname']),
  avatarUrl: text(stored['avatarUrl']),
  leagueIds: texts(stored['leagueIds']),
  runsLeagueIds: texts(stored['runsLeagueIds']),
  runsClub: flag(stored['runsClub'], false),
  divisionIds: texts(stored['divisionIds']),
  cardIds: texts(stored['cardIds']),
});
