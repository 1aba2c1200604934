import { anew, changeMarks } from '../../src/app/core/names/change-marks.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import type { Fields } from '../documents/values';
import { kindOf, versionsOf } from './changes';

/** Names of marks, by the league or club whose row has them. */
export type Marks = ReadonlyMap<string, ReadonlySet<string>>;

export function marksOf(changes: readonly DocumentChange[]): Marks {
  const marks = new Map<string, Set<string>>();
  for (const change of changes) {
    const isWhole = ['leagues', 'clubAccounts'].includes(kindOf(change.path)) && !(change.before && change.after);
    for (const { home, name } of versionsOf(change).flatMap((fields) => changeMarks(change.path, (of) => fields[of]))) {
      marks.set(home, (marks.get(home) ?? new Set()).add(isWhole ? anew : name));
    }
  }
  return marks;
}

export const markedPath = (home: string): string => `lastChanges/${home}`;

/** A mark has to be another one each time, and nothing more: so nobody needs to know the last one. */
export const markedAnew = (names: Iterable<string>, newId: string): Fields =>
  Object.fromEntries([...names].map((name) => [name, newId.slice(0, 8)]));

/**
 * Marks in the row of each league and club what has changed there, so that devices ask for nothing that they still know.
 * `told` are marks that somebody else sees to.
 */
export function keepLastChanges(draft: Draft, changes: readonly DocumentChange[], told: Marks = new Map()): void {
  for (const [home, names] of marksOf(changes)) {
    const news = [...names].filter((name) => !told.get(home)?.has(name));
    if (news.length > 0) draft.layOver(markedPath(home), markedAnew(news, draft.newId()));
  }
}
