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
import { fieldDeletion, serverTime, type DocumentTransaction, type DocumentWrite, type StoredFields } from './document';
import type { DocumentStore } from './document-store';
import { changedMatch, changedMatchFields } from './matches/match-change.writes';
import { mapMatch, type Match } from './matches/match.record';
import { leaguePath, structureFields } from './leagues/league.writes';
import { mapLeague, type League } from './leagues/league.record';
import { matchPath } from './matches/match.writes';
import { mapClubPlayer, type ClubPlayer } from './people/club-player.record';
import { clubPlayerFields, clubPlayerPath } from './people/club-player.writes';
import { auditWrite, type AdminAuditEntry } from './people/user.writes';
import { idGroups, matching, mostFieldValues } from './record-reader';
import { text } from './stored-values';
import { merge, only, remove, update } from './write-values';

type Changes<T> = Partial<Omit<T, 'id' | 'updatedAt'>>;

/**
 * Records as they are stored at this moment, and what becomes of them.
 *
 * - All reads come before the first change.
 * - Of a record that is there, only the named fields change; those named without a value go.
 * - What is changed is answered as it will be: show that once `changeRecords` has ended, and nothing before.
 *
 * A kind of record gets its lines here when somebody needs it.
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
    /** As they are stored: the season's pool of players may stand among them. */
    divisionsOf: async (seasonId: string): Promise<Division[]> =>
      (await find(matching(collectionNames.divisions, { seasonId }))).map(({ id, fields }) => mapDivision(id, fields)),
    /** Whose short code it is, undefined while it is nobody's. */
    inviteIdOfCode: one(clubInviteCodePath, (_, stored) => text(stored['clubInviteId'])),

    /** Read the season first: whoever comes, goes or moves marks it, so that the answer holds for as long as it does. */
    placesIn: inDivisions(collectionNames.divisionMembers, mapDivisionMember),
    /** Results leave no mark on the season: read each match by its id, too, before you decide on it. */
    matchesIn: inDivisions(collectionNames.matches, mapMatch),

    addCard(card: ClubPlayer): ClubPlayer {
      apply(merge(clubPlayerPath(card), clubPlayerFields(card)));
      return card;
    },
    changeCard<T extends Pick<ClubPlayer, 'id'>>(card: T, changes: Changes<ClubPlayer>): T {
      const times = { updatedAt: nowText(), firestoreUpdatedAt: serverTime };
      apply(merge(clubPlayerPath(card), { ...withoutMissing(changes), ...times }));
      return { ...card, ...changes };
    },

    addPlace(place: DivisionMember): DivisionMember {
      apply(merge(divisionMemberPath(place.id), divisionMemberFields(place)));
      markRosters(place.divisionId);
      return place;
    },
    /** What it shows of its player, the server writes. */
    changePlace(place: DivisionMember, changes: Changes<DivisionMember>): DivisionMember {
      const { divisionId = place.divisionId, seasonRosterExit: exit } = changes;
      apply(
        merge(divisionMemberPath(place.id), {
          ...withoutMissing(changes),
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
      apply(update(seasonPath(season.id), { ...withoutMissing(changes), updatedAt: serverTime }));
      return { ...season, ...changes };
    },

    changeLeague(league: League, changes: Changes<League>): League {
      apply(update(leaguePath(league.id), { ...withoutMissing(changes), updatedAt: serverTime }));
      return { ...league, ...changes };
    },

    /** The league with other rules, in force and planned. */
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

    /** The marks and the short code of an earlier invite in the same place go with it. */
    putInvite(invite: ClubInvite, earlier: ClubInvite | undefined): void {
      if (earlier?.shortCode && earlier.shortCode !== invite.shortCode) {
        apply(remove(clubInviteCodePath(earlier.shortCode)));
      }
      writeClubInvite(invite, 'replace').forEach(apply);
    },
    /** Tells what an admin has done, in the same step. */
    addAuditEntry(entry: AdminAuditEntry): void {
      apply(auditWrite(entry));
    },
    removeInvite({ id, shortCode }: ClubInvite): void {
      apply(remove(clubInvitePath(id)));
      if (shortCode) apply(remove(clubInviteCodePath(shortCode)));
    },
  };
}

const withoutMissing = (changes: object): StoredFields =>
  Object.fromEntries(Object.entries(changes).map(([name, value]) => [name, value ?? fieldDeletion]));

export const recordChangeWrites = (store: DocumentStore) => ({
  /**
   * Changes what others may be changing too: all that `work` says is stored in one step, or nothing of it.
   *
   *     const place = await data.changeRecords(async (records) => {
   *       const stored = await records.place(seen.id);
   *       if (stored?.divisionId === divisionId) return stored;
   *       if (stored?.divisionId !== seen.divisionId) throw new Error(texts().movedBy(stored));
   *       return records.changePlace(stored, { divisionId });
   *     });
   *
   * `work` runs again when somebody else was quicker, and also when its answer got lost: what is already as it should be
   * is a success, first of all. What can't hold any more is refused in words that say who was quicker. New records have
   * their ids before the first try, so that the second one finds what the first has stored:
   *
   *     const card = newCard(form());
   *     await data.changeRecords(async (records) => (await records.card(card.id)) ?? records.addCard(card));
   *
   * One step takes 500 writes, and its access rules may look up 20 documents. Where that is too little, the part that
   * decides comes first, alone; leave the rest so that whoever comes by next can do it.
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
      // A refusal must be as true as a change: it is told only when nothing of what was read has changed since.
      else if (!judgeFailure(settled.refusal).sentence) throw settled.refusal;
      return settled;
    });
    if ('refusal' in outcome) throw outcome.refusal;
    return outcome.value;
  },
});

type ChangeRecords = ReturnType<typeof recordChangeWrites>['changeRecords'];

/** A place as its caller has it, or none: the roster of its season notices either. No page calls these. */
export const placeWrites = (changeRecords: ChangeRecords) => ({
  upsertDivisionMember: (member: DivisionMember): Promise<void> =>
    changeRecords(async (records) => void records.addPlace(member)),

  deleteDivisionMember: (memberId: string): Promise<void> =>
    changeRecords(async (records) => {
      const stored = await records.place(memberId);
      if (stored) records.removePlace(stored);
    }),
});
