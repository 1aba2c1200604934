import { expect, it } from 'vitest';

import { applyWrite } from '../documents/app-writes';
import type { DocumentChange, Draft } from '../documents/documents';
import { appLines, type Line } from './app-lines.fixture';
import { stepsOf, type Step } from './app-writes.fixture';
import type { Block } from './language/syntax';
import { openRules, type Person } from './rules.fixture';
import { readRules } from './rules-file';
import { oversizedVersions, invalidVersions, type Others } from './invalid-values.fixture';

// The app's own writes are accepted. The same writes with oversized values, or with the id of another person, are
// denied or reverted. Values of a wrong type can be accepted if the server can read them. Every rule that allows writes
// needs a line in `app-lines.fixture.ts`.

const rules = openRules();
/** The emulator is slow, so it only checks every 17th write, or all of them with `TOVALO_EVERY_WRITE=1`. */
const every = Number(process.env['TOVALO_EVERY_WRITE'] ?? 17);
const lines = appLines(rules);
let linesRun = 0;
const written: DocumentChange[] = [];

/** Whether only the user can read the document. */
const isPrivate = (path: string): boolean => /^(appNotificationStates|chatReadStates|users\/[^/]+\/\w+)\//.test(path);

const allOf =
  (step: Step) =>
  (draft: Draft): void =>
    step.forEach((write) => applyWrite(draft, write));

const others = (who: Person): Others => [
  [new RegExp(`^${who}$`), ['duarte', 'sofia']],
  // A picture on another server would tell it who sees the picture.
  [/^https:\/\/firebasestorage.*/, ['https://x.test/a.png']],
];

it.each(lines.map((line) => [line.who, line.does, line] as const))('accepts that %s %s', async (who, _, line) => {
  line.after?.();
  for (const _time of line.again ? ['first', 'again'] : ['first']) {
    for (const step of await stepsOf(rules.documents(), line.act)) {
      expect(await rules.may(who, { write: allOf(step) })).toBe(true);
      expect(await mayByOldName(who, step)).toBe(true);
      written.push(...changesOf(step));
      for (const write of forbiddenVersions(step, line))
        expect(await rules.may(who, { write }), write.name).toBe(false);
      const leaks = await rules.allowedOf(who, invalid(step, line), every);
      expect(leaks.flatMap(({ what, isReverted }) => (isReverted() ? [] : what)).join('\n')).toBe('');
      if (line.again) await rules.does(who, allOf(step));
    }
  }
  linesRun += 1;
});

/** Whether the writes are allowed from a device that still has an old name of the user. */
async function mayByOldName(who: Person, step: Step): Promise<boolean> {
  const path = `users/${who}`;
  const known = rules.documents().get(path);
  if (!known) return true;
  rules.prepare(path, { name: 'Outro Nome' });
  const isAllowed = await rules.may(who, { write: allOf(step) });
  rules.prepare(path, { name: known.fields['name']! });
  return isAllowed;
}

function changesOf(step: Step): readonly DocumentChange[] {
  const draft = rules.draft();
  allOf(step)(draft);
  return draft.changes();
}

it('covers all writes that the rules allow', ({ skip }) => {
  if (linesRun < lines.length) skip();
  const wanted = writesIn(readRules('firestore.rules'));
  const isTried = ({ place, method }: (typeof wanted)[number]) =>
    written.some(({ path, before }) => place.test(path) && method === (before ? 'update' : 'create'));
  expect(wanted.filter((write) => !isTried(write)).map(({ place, method }) => `${method} ${place}`)).toEqual([]);
});

/** The collections in which documents can be created or updated. */
function writesIn(block: Block, above: Block['path'] = []): { place: RegExp; method: 'create' | 'update' }[] {
  const path = [...above, ...block.path];
  const parts = path.slice(3).map(({ name, holds }) => (holds === 'itself' ? name : '[^/]+'));
  const methods = block.allows.flatMap((allow) => allow.methods);
  const own = (['create', 'update'] as const).filter((one) => methods.includes(one) || methods.includes('write'));
  return [
    ...own.map((method) => ({ place: new RegExp(`^${parts.join('/')}$`), method })),
    ...block.inner.flatMap((inner) => writesIn(inner, path)),
  ];
}

/** Returns the step once for each entry in `never`, with that entry's fields added. The rules must refuse them all. */
function forbiddenVersions(step: Step, { never = {} }: Line): ((draft: Draft) => void)[] {
  return changesOf(step).flatMap(({ path }) =>
    (never[path.split('/')[0]!] ?? []).map((fields) => {
      const write = (draft: Draft): void => {
        allOf(step)(draft);
        draft.merge(path, fields);
      };
      return Object.defineProperty(write, 'name', { value: `${path} ${JSON.stringify(fields)}` });
    }),
  );
}

function* invalid(step: Step, { who, may }: Line) {
  for (const { path, before, after } of changesOf(step)) {
    if (!after) continue;
    const earlier = before?.fields ?? {};
    const versions = [
      ...invalidVersions(earlier, after.fields, others(who)),
      ...oversizedVersions(earlier, after.fields),
    ];
    for (const { what, apply, isStillStored, isHarmless } of versions) {
      const write = (wrong: Draft): void => {
        allOf(step)(wrong);
        wrong.set(path, apply(wrong.get(path)!.fields));
      };
      const isReverted = () => {
        const stored = rules.afterTriggers(write, path) ?? {};
        return isHarmless || isPrivate(path) || !isStillStored(stored);
      };
      if (!may?.test(what)) yield { what: `${path.split('/')[0]}.${what}`, write, isReverted };
    }
  }
}
