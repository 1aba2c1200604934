import type { DocumentReader, Draft, StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import { missingPermission } from '../errors';
import { kindOf } from '../records/changes';
import type { Caller } from '../accounts/account-world';
import { activityRules } from './activities';
import { chatRules } from './chats';
import { clubRules } from './clubs';
import { inviteRules } from './invites';
import { leagueRules } from './leagues';
import { matchRules } from './matches';
import { peopleRules } from './people';
import { Asker, type Rules } from './rule';

/** By the names of a collection, without the ids between them. What is not here is nobody's but the server's. */
const rules: Rules = {
  ...peopleRules,
  ...clubRules,
  ...inviteRules,
  ...leagueRules,
  ...matchRules,
  ...chatRules,
  ...activityRules,
};

const idsOf = (path: string): string[] => path.split('/').filter((_, index) => index % 2 === 1);

/** Refuses the whole draft when any of its writes is not allowed. */
export function checkWrites(caller: Caller | undefined, draft: Draft): void {
  const changes = draft.changes();
  if (changes.length === 0) return;
  if (!caller) throw missingPermission();
  // Rights are those from before: a batch must not grant what it needs.
  const asker = new Asker(caller, draft.stored);
  for (const { path, before, after } of changes) {
    const write = { asker, draft, ids: idsOf(path), before: before?.fields, after: after?.fields };
    if (!rules[kindOf(path)]?.write?.(write)) throw missingPermission();
  }
}

/** One document asked for by its path; it may be missing. */
export function mayGet(caller: Caller | undefined, reader: DocumentReader, path: string): boolean {
  const rule = rules[kindOf(path)];
  if (rule?.isOpen) return true;
  const stored = reader.get(path);
  return stored ? mayList(caller, reader, stored) : mayFindNothing(caller, reader, path);
}

/** One document found by a query: a query with a single refused document is refused as a whole. */
export function mayList(caller: Caller | undefined, reader: DocumentReader, { path, fields }: StoredDocument): boolean {
  const rule = rules[kindOf(path)];
  if (!caller || !rule) return false;
  const [asker, ids] = [new Asker(caller, reader), idsOf(path)];
  return (rule.place?.(asker, ids) ?? true) && (rule.read?.(asker, fields, ids) ?? rule.place !== undefined);
}

/** A query that finds nothing is judged by what its filters say of every document that it could find. */
export function mayFindNone(
  caller: Caller | undefined,
  reader: DocumentReader,
  collection: string,
  { clubId }: Fields,
): boolean {
  const isOutsider = caller && clubId !== undefined && !new Asker(caller, reader).isInClub(text(clubId));
  return !isOutsider && mayFindNothing(caller, reader, `${collection}/`);
}

function mayFindNothing(caller: Caller | undefined, reader: DocumentReader, path: string): boolean {
  const rule = rules[kindOf(path)];
  return caller !== undefined && rule !== undefined && (rule.place?.(new Asker(caller, reader), idsOf(path)) ?? true);
}
