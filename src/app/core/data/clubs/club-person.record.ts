import type { StoredFields } from '../document';
import { fieldsOf, flag, text, texts } from '../stored-values';

/** What the people of a club may know of each other. Where they play is that of the newest season. */
export interface ClubPerson {
  readonly name: string;
  readonly nickname: string;
  readonly avatarUrl: string;
  readonly leagueIds: readonly string[];
  readonly runsLeagueIds: readonly string[];
  readonly runsClub: boolean;
  readonly divisionIds: readonly string[];
}

/** By account. The server keeps all of a club in one document. */
export type ClubPeople = ReadonlyMap<string, ClubPerson>;

/** Who has left stands there with nothing. */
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
});
