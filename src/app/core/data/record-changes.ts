import { judgeFailure } from '../connection/failure.rules';
import { nowText } from '../tools/time';
import { mapClubInvite, type ClubInvite } from './clubs/club-invite.record';
import { clubInviteCodePath, clubInvitePath, writeClubInvite } from './clubs/invite.writes';
import { collectionNames } from './collections';
import { divisionPath, seasonPath, storedDivision } from './competition/competition.writes';
import { mapDivisionMember, type DivisionMember } from './competition/division-member.record';
import {
  divisionMemberFields,
  divisionMemberPath,
  rosterExitFields,
  rosterMarks,
} from './competition/division-member.writes';
import { mapDivision, type Division } from './competition/division.record';
import { mapSeason, type Season } from './competition/season.record';
import { serverTime, type DocumentTransaction, type DocumentWrite, type StoredFields } from './document';
import type { DocumentStore } from './document-store';
import { changedMatch, changedMatchFields } from './matches/match-change.writes';
import { mapMatch, type Match } from './matches/match.record';
import { leaguePath, structureFields, withClubCopies } from './leagues/league.writes';
import { mapLeague, type League } from './leagues/league.record';
import { matchPath } from './matches/match.writes';
import { mapClubPlayer, type ClubPlayer } from './people/club-player.record';
import { clubPlayerFields, clubPlayerPath } from './people/club-player.writes';
import { auditWrite, type AdminAuditEntry } from './people/user.writes';
import { idGroups, matching, mostFieldValues } from './record-reader';
import { text } from './stored-values';
import { merge, only, remove, update, allGivenOrDeleted } from './write-values';

type Changes<T> = Partial<Omit<T, 'id' | 'updatedAt'>>;

/**
 * Reads and changes records within one transaction.
 *
 * - All reads must come before the first change.
 * - A change updates only the given fields, and deletes those that are `undefined`.
 * - A change returns the new record. Show it only after `changeRecords` has resolved.
 */
export type RecordChanges = ReturnType<typeof recordChanges>;

export function recordChanges({ read, find, apply }: DocumentTransaction) {
  const one =
    <T>(pathOf: (id: string) => string, map: (id: string, stored: StoredFields) => T) =>
    async (id: string): Promise<T | undefined> => {
      const found = id ? await read(pathOf(id)) : undefined;
      return found && map(found.id, found.fields);
    };
  const inDivisions =
    <T>(collection: string, map: (id: string, stored: StoredFields) => T) =>
    async (divisionIds: readonly string[]): Promise<T[]> => {
      const groups = idGroups(divisionIds, mostFieldValues).map((ids) =>
        matching(collection, {}, ['divisionId', 'in', ids]),
      );
      return (await Promise.all(groups.map(find))).flat().map(({ id, fields }) => map(id, fields));
    };

  const marked = new Set<string>();
  function markRosters(...divisionIds: readonly string[]): void {
    for (const mark of rosterMarks(divisionIds)) {
      if (!marked.has(mark.path)) apply(mark);
      marked.add(mark.path);
    }
  }

  return {
    card: one((id) => clubPlayerPath({ id }), mapClubPlayer),
    place: one(divisionMemberPath, mapDivisionMember),
    season: one(seasonPath, mapSeason),
    match: one(matchPath, mapMatch),
    league: one(leaguePath, mapLeague),
    invite: one(clubInvitePath, mapClubInvite),
    /** The divisions of a season, with its player pool if the league stores that as a division. */
    divisionsOf: async (seasonId: string): Promise<Division[]> =>
      (await find(matching(collectionNames.divisions, { seasonId }))).map(({ id, fields }) => mapDivision(id, fields)),
    /** The id of the invite that has this short code; undefined if the code is free. */
    inviteIdOfCode: one(clubInviteCodePath, (_, stored) => text(stored['clubInviteId'])),

    /** The places in these divisions. Read the season first, so that a concurrent roster change causes a retry. */
    placesIn: inDivisions(collectionNames.divisionMembers, mapDivisionMember),
    /** The matches in these divisions. Their changes cause no retry: before you decide on one, read it by its id. */
    matchesIn: inDivisions(collectionNames.matches, mapMatch),

    addCard(card: ClubPlayer): ClubPlayer {
      apply(merge(clubPlayerPath(card), clubPlayerFields(card)));
      return card;
    },
    changeCard<T extends Pick<ClubPlayer, 'id'>>(card: T, changes: Changes<ClubPlayer>): T {
      const times = { updatedAt: nowText(), firestoreUpdatedAt: serverTime };
      apply(merge(clubPlayerPath(card), { ...allGivenOrDeleted(changes), ...times }));
      return { ...card, ...changes };
    },

    addPlace(place: DivisionMember): DivisionMember {
      apply(merge(divisionMemberPath(place.id), divisionMemberFields(place)));
      markRosters(place.divisionId);
      return place;
    },
    /** Don't change the player's name or picture here: the server copies them from the card and the profile. */
    changePlace(place: DivisionMember, changes: Changes<DivisionMember>): DivisionMember {
      const { divisionId = place.divisionId, seasonRosterExit: exit } = changes;
      apply(
        merge(divisionMemberPath(place.id), {
          ...allGivenOrDeleted(changes),
          ...(exit && { seasonRosterExit: rosterExitFields(exit) }),
          updatedAt: serverTime,
        }),
      );
      if ('divisionId' in changes || 'leagueStatus' in changes) markRosters(place.divisionId, divisionId);
      return { ...place, ...changes, updatedAt: nowText() };
    },
    removePlace({ id, divisionId }: Pick<DivisionMember, 'id' | 'divisionId'>): void {
      apply(remove(divisionMemberPath(id)));
      markRosters(divisionId);
    },

    changeSeason(season: Season, changes: Changes<Season>): Season {
      apply(update(seasonPath(season.id), { ...allGivenOrDeleted(changes), updatedAt: serverTime }));
      return { ...season, ...changes };
    },

    changeLeague(league: League, changes: Changes<League>): League {
      apply(update(leaguePath(league.id), { ...withClubCopies(allGivenOrDeleted(changes)), updatedAt: serverTime }));
      return { ...league, ...changes };
    },

    /** Stores the current and the planned rules of the league. */
    changeRules(changed: League): League {
      const setup = only(changed, 'setupStatus', 'setupUpdatedAt');
      apply(update(leaguePath(changed.id), { ...setup, ...structureFields(changed), updatedAt: serverTime }));
      return changed;
    },

    putDivision(division: Division): Division {
      apply(merge(divisionPath(division.id), storedDivision(division)));
      return division;
    },
    removeDivision({ id }: Pick<Division, 'id'>): void {
      apply(remove(divisionPath(id)));
    },

    changeMatch(match: Match, changes: Changes<Match>): Match {
      const changed = changedMatch(match, changes);
      apply(merge(matchPath(match.id), changedMatchFields(changed, changes)));
      return changed;
    },

    /** Stores an invite. It replaces an earlier one completely, including its short code. */
    putInvite(invite: ClubInvite, earlier: ClubInvite | undefined): void {
      if (earlier?.shortCode && earlier.shortCode !== invite.shortCode) {
        apply(remove(clubInviteCodePath(earlier.shortCode)));
      }
      writeClubInvite(invite, 'replace').forEach(apply);
    },
    addAuditEntry(entry: AdminAuditEntry): void {
      apply(auditWrite(entry));
    },
    removeInvite({ id, shortCode }: ClubInvite): void {
      apply(remove(clubInvitePath(id)));
      if (shortCode) apply(remove(clubInviteCodePath(shortCode)));
    },
  };
}

export const recordChangeWrites = (store: DocumentStore) => ({
  /**
   * Changes records that other users may change at the same time. Stores all changes of `work` or none.
   *
   *     const place = await data.changeRecords(async (records) => {
   *       const stored = await records.place(seen.id);
   *       if (stored?.divisionId === divisionId) return stored;
   *       if (stored?.divisionId !== seen.divisionId) throw new Error(texts().movedBy(stored));
   *       return records.changePlace(stored, { divisionId });
   *     });
   *
   * `work` runs again after a conflict, and after a lost response. So first check whether the record is already as
   * wanted, and return it. If the change is no longer possible, throw an error that says who changed the record. Create
   * the ids of new records before the call, so that a retry finds what the first attempt has stored:
   *
   *     const card = newCard(form());
   *     await data.changeRecords(async (records) => (await records.card(card.id)) ?? records.addCard(card));
   *
   * A transaction takes 500 writes, and its access rules may read 20 documents. For larger changes, begin with
   * the write that decides whether the change happens, in a transaction of its own. Any later call must be able to
   * complete the rest.
   */
  async changeRecords<T>(work: (records: RecordChanges) => Promise<T>): Promise<T> {
    const outcome = await store.transaction(async ({ apply, ...reads }) => {
      const writes: DocumentWrite[] = [];
      const done = work(recordChanges({ ...reads, apply: (write) => writes.push(write) }));
      const settled = await done.then(
        (value) => ({ value }),
        (refusal: unknown) => ({ refusal }),
      );
      if ('value' in settled) writes.forEach(apply);
      // A refusal, which has a sentence for users, commits without writes: if a read was stale, `work` runs again. Any
      // other error ends the transaction.
      else if (!judgeFailure(settled.refusal).sentence) throw settled.refusal;
      return settled;
    });
    if ('refusal' in outcome) throw outcome.refusal;
    return outcome.value;
  },
});

type ChangeRecords = ReturnType<typeof recordChangeWrites>['changeRecords'];

/** Operations that add or remove a whole place, and update its season. */
export const placeWrites = (changeRecords: ChangeRecords) => ({
  /** No page calls this. */
  upsertDivisionMember: (member: DivisionMember): Promise<void> =>
    changeRecords(async (records) => void records.addPlace(member)),

  deleteDivisionMember: (memberId: string): Promise<void> =>
    changeRecords(async (records) => {
      const stored = await records.place(memberId);
      if (stored) records.removePlace(stored);
    }),
});
