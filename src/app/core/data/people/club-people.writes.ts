import { formerNamesAfter } from '../../names/player-names.rules';
import { nowText } from '../../tools/time';
import { mapClubInvite, type ClubInvite } from '../clubs/club-invite.record';
import { clubInviteCodePath, clubInvitePath, writeClubInvite } from '../clubs/invite.writes';
import { collectionNames } from '../collections';
import { mapDivisionMember, type DivisionMember } from '../competition/division-member.record';
import { divisionMemberFields, divisionMemberPath } from '../competition/division-member.writes';
import { mapSeason, type Season } from '../competition/season.record';
import { fieldDeletion, serverTime, type DocumentTransaction, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { text } from '../stored-values';
import { merge, remove } from '../write-values';
import { mapClubPlayer, type ClubPlayer } from './club-player.record';
import { clubPlayerFields, clubPlayerPath } from './club-player.writes';

type Changes<T> = Partial<Omit<T, 'id' | 'updatedAt'>>;

/**
 * A club's people as they are stored at this moment, and what becomes of them. All reads come before the first change.
 * Of a record that is there, only the named fields change; those named without a value go.
 */
export type ClubPeopleChange = ReturnType<typeof clubPeopleChange>;

function clubPeopleChange(transaction: DocumentTransaction) {
  const reader =
    <T>(pathOf: (id: string) => string, map: (id: string, stored: StoredFields) => T) =>
    async (id: string): Promise<T | undefined> => {
      const found = await transaction.read(pathOf(id));
      return found && map(found.id, found.fields);
    };

  return {
    card: reader((id) => clubPlayerPath({ id }), mapClubPlayer),
    place: reader(divisionMemberPath, mapDivisionMember),
    season: reader((id) => `${collectionNames.seasons}/${id}`, mapSeason) satisfies (
      id: string,
    ) => Promise<Season | undefined>,
    invite: reader(clubInvitePath, mapClubInvite),
    /** Whose short code it is, undefined while it is nobody's. */
    inviteIdOfCode: reader(clubInviteCodePath, (_, stored) => text(stored['clubInviteId'])),

    addCard: (card: ClubPlayer): void => transaction.apply(merge(clubPlayerPath(card), clubPlayerFields(card))),

    changeCard: ({ id }: Pick<ClubPlayer, 'id'>, changes: Changes<ClubPlayer>): void =>
      transaction.apply(
        merge(clubPlayerPath({ id }), {
          ...withoutMissing(changes),
          updatedAt: nowText(),
          firestoreUpdatedAt: serverTime,
        }),
      ),

    addPlace: (place: DivisionMember): void =>
      transaction.apply(merge(divisionMemberPath(place.id), divisionMemberFields(place))),

    /** Matches know players by name, so a place keeps the names under which its player has played. */
    changePlace: (place: DivisionMember, changes: Changes<DivisionMember>): void => {
      const { displayName = place.displayName } = changes;
      transaction.apply(
        merge(divisionMemberPath(place.id), {
          ...withoutMissing(changes),
          ...(displayName !== place.displayName && { formerNames: formerNamesAfter(place, displayName) }),
          updatedAt: serverTime,
        }),
      );
    },

    removePlace: (id: string): void => transaction.apply(remove(divisionMemberPath(id))),

    /** The marks and the short code of an earlier invite in the same place go with it. */
    putInvite: (invite: ClubInvite, earlier: ClubInvite | undefined): void => {
      if (earlier?.shortCode && earlier.shortCode !== invite.shortCode) {
        transaction.apply(remove(clubInviteCodePath(earlier.shortCode)));
      }
      writeClubInvite(invite, 'replace').forEach(transaction.apply);
    },

    removeInvite: ({ id, shortCode }: ClubInvite): void => {
      transaction.apply(remove(clubInvitePath(id)));
      if (shortCode) transaction.apply(remove(clubInviteCodePath(shortCode)));
    },
  };
}

const withoutMissing = (changes: object): StoredFields =>
  Object.fromEntries(Object.entries(changes).map(([name, value]) => [name, value ?? fieldDeletion]));

export const clubPeopleWrites = (store: DocumentStore) => ({
  /** Stores all that `work` changes, or nothing. It runs again when somebody else was quicker. */
  changeClubPeople: <T>(work: (people: ClubPeopleChange) => Promise<T>): Promise<T> =>
    store.transaction((transaction) => work(clubPeopleChange(transaction))),
});
