import { isDeepStrictEqual } from 'node:util';

import type { DocumentReader, Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import type { Caller } from '../accounts/account-world';
import { hasSupportSession, isClubAdmin, isClubMember, isLeagueAdmin, leagueClubId } from './roles';

/** Somebody signed in, and what they are to clubs and leagues. */
export class Asker {
  readonly uid: string;
  /** Only an address that was verified makes anybody the person behind it. */
  readonly email: string;

  constructor(
    caller: Caller,
    readonly reader: DocumentReader,
  ) {
    this.uid = caller.uid;
    this.email = caller.emailVerified ? caller.email.toLowerCase() : '';
  }

  isInClub = (clubId: string): boolean => isClubMember(this.reader, clubId, this.uid);
  runsClub = (clubId: string): boolean => isClubAdmin(this.reader, clubId, this.uid);

  /** The admins of any league work with the club's players, invites and lessons. */
  helpsRunClub = (clubId: string): boolean =>
    this.runsClub(clubId) ||
    this.reader.list('leagues').some(({ id }) => leagueClubId(this.reader, id) === clubId && this.runsLeague(id));

  /** Who has a row of the league may open it, even if the club does not list them. */
  isInLeague = (leagueId: string): boolean =>
    this.isInClub(leagueClubId(this.reader, leagueId)) ||
    this.reader.get(`leagueMembers/${leagueId}__${this.uid}`)?.fields['status'] === 'active';
  runsLeague = (leagueId: string): boolean => isLeagueAdmin(this.reader, leagueId, this.uid);

  hasSupportSession = (clubId: string): boolean => hasSupportSession(this.reader, clubId, this.uid);
}

/** One document that is about to come, change or go. */
export interface Write {
  readonly asker: Asker;
  /** All documents as they will be after the whole batch. */
  readonly draft: Draft;
  /** The ids along the path, outermost first. */
  readonly ids: readonly string[];
  readonly before: Fields | undefined;
  readonly after: Fields | undefined;
}

export interface Rule {
  /** One document may be read by whoever knows its id, even before signing in; `read` judges lists only. */
  readonly isOpen?: true;
  /** Judged by the path alone, so that it also holds for documents that are not there. */
  readonly place?: (asker: Asker, ids: readonly string[]) => boolean;
  readonly read?: (asker: Asker, fields: Fields, ids: readonly string[]) => boolean;
  /** Collections without it are written by the server only. */
  readonly write?: (write: Write) => boolean;
}

export type Rules = Readonly<Record<string, Rule>>;

/** Whether something holds for the document as it was and as it will be. */
export const always = ({ before, after }: Write, holds: (fields: Fields) => boolean): boolean =>
  [before, after].every((fields) => !fields || holds(fields));

/** The names of the fields that come, change or go. */
export function changedFields({ before = {}, after = {} }: Pick<Write, 'before' | 'after'>): string[] {
  const names = new Set([...Object.keys(before), ...Object.keys(after)]);
  return [...names].filter((name) => !isDeepStrictEqual(before[name], after[name]));
}

export const changesOnly = (write: Write, ...allowed: readonly string[]): boolean =>
  changedFields(write).every((name) => allowed.includes(name) || name === 'updatedAt' || name === 'firestoreUpdatedAt');
