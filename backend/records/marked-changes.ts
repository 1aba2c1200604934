import { anew, changeMarks, type ChangeMark } from '../../src/app/core/names/change-marks.rules';
import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';
import { kindOf, versionsOf } from './changes';

/** Notes for each league and club when its records last changed, so that devices ask for nothing that they still know. */
export function keepLastChanges(draft: Draft, changes: readonly DocumentChange[]): void {
  const changed = new Map<string, Set<string>>();
  for (const change of changes) {
    const isWhole = ['leagues', 'clubAccounts'].includes(kindOf(change.path)) && !(change.before && change.after);
    const marks = versionsOf(change).flatMap((fields) => changeMarks(change.path, (name) => fields[name]));
    for (const mark of marks) {
      if (!isWhole && isTold(draft, change, mark)) continue;
      changed.set(mark.home, (changed.get(mark.home) ?? new Set()).add(isWhole ? anew : mark.name));
    }
  }
  for (const [home, names] of changed) {
    const path = `lastChanges/${home}`;
    const stored = draft.get(path)?.fields ?? {};
    // Never the same as before, whatever the clocks say.
    const next = Math.max(draft.now.getTime(), ...Object.values(stored).map((time) => Date.parse(text(time)) + 1));
    const news = [...names].map((name) => [name, new Date(next).toISOString()] as const);
    draft.set(path, { ...stored, ...Object.fromEntries(news) });
  }
}

/** Triggers hear of each document of a batch alone: the first has told of them all. */
function isTold(draft: Draft, { after }: DocumentChange, { home, name }: ChangeMark): boolean {
  const isStored = after !== undefined && after.updatedAt < draft.now;
  return isStored && text(draft.get(`lastChanges/${home}`)?.fields[name]) > after.updatedAt.toISOString();
}
