import { anew, changeMarks } from '../../src/app/core/names/change-marks.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { kindOf, versionsOf } from './changes';

/** Names, by the document that is to have them: marks in the row of a league or club, or people in that of their club. */
export type Marks = ReadonlyMap<string, ReadonlySet<string>>;

export function marksOf(changes: readonly DocumentChange[]): Marks {
  const marks = new Map<string, Set<string>>();
  for (const change of changes) {
    const isWhole = ['leagues', 'clubAccounts'].includes(kindOf(change.path)) && !(change.before && change.after);
    for (const { home, name } of versionsOf(change).flatMap((fields) => changeMarks(change.path, (of) => fields[of]))) {
      const path = `lastChanges/${home}`;
      marks.set(path, (marks.get(path) ?? new Set()).add(isWhole ? anew : name));
    }
  }
  return marks;
}

/** A mark has to be another one each time, and nothing more: so nobody needs to know the last one. */
export const markedAnew = (names: Iterable<string>, newId: string): Fields =>
  Object.fromEntries([...names].map((name) => [name, newId.slice(0, 8)]));

/**
 * Marks in the row of each league and club what has changed there, so that devices ask for nothing that they still know.
 * `told` are marks that somebody else sees to.
 */
export function keepLastChanges(draft: Draft, changes: readonly DocumentChange[], told: Marks = new Map()): void {
  for (const [path, names] of marksOf(changes)) {
    const news = [...names].filter((name) => !told.get(path)?.has(name));
    if (news.length > 0) draft.layOver(path, markedAnew(news, draft.newId()));
  }
}
