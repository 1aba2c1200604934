import { expect, it } from 'vitest';

import type { DocumentChange, Draft } from '../documents/documents';
import { appLines, type Line } from './app-lines.fixture';
import { put, stepsOf, type Step } from './app-writes.fixture';
import type { Block } from './language/syntax';
import { openJudges, type Person } from './rules.fixture';
import { readRules } from './rules-file';
import { burdenedVersions, spoiledVersions, type Others } from './spoiled.fixture';

// Whatever the app stores goes through as it is, and nothing of it does with an endless value, or under the name of
// somebody else. With a strange one it may, as long as the server can read it. A rule that lets people write needs its
// line in `app-lines.fixture.ts`.

const judges = openJudges();
/** The emulator takes its time with so much: it gets a part of the questions, or all with `TOVALO_EVERY_WRITE=1`. */
const every = Number(process.env['TOVALO_EVERY_WRITE'] ?? 17);
const lines = appLines(judges);
let linesRun = 0;
const written: DocumentChange[] = [];

/** Nobody else reads it. */
const isPrivate = (path: string): boolean => /^(appNotificationStates|chatReadStates|users\/[^/]+\/\w+)\//.test(path);

const allOf =
  (step: Step) =>
  (draft: Draft): void =>
    step.forEach((write) => put(draft, write));

const others = (who: Person): Others => [[new RegExp(`^${who}$`), ['duarte', 'sofia']]];

it.each(lines.map((line) => [line.who, line.does, line] as const))('%s %s', async (who, _, line) => {
  line.after?.();
  for (const _time of line.again ? ['first', 'again'] : ['first']) {
    for (const step of await stepsOf(judges.documents(), line.act)) {
      expect(await judges.may(who, { write: allOf(step) })).toBe(true);
      expect(await mayByOldName(who, step)).toBe(true);
      written.push(...changesOf(step));
      for (const write of worseThan(step, line)) expect(await judges.may(who, { write }), write.name).toBe(false);
      const leaks = await judges.leaks(who, spoiled(step, line), every);
      expect(leaks.flatMap(({ what, isPutBack }) => (isPutBack() ? [] : what)).join('\n')).toBe('');
      if (line.again) await judges.does(who, allOf(step));
    }
  }
  linesRun += 1;
});

/** From a device that has yet to hear how its owner is called by now. */
async function mayByOldName(who: Person, step: Step): Promise<boolean> {
  const path = `users/${who}`;
  const known = judges.documents().get(path);
  if (!known) return true;
  judges.lay(path, { name: 'Outro Nome' });
  const isAllowed = await judges.may(who, { write: allOf(step) });
  judges.lay(path, { name: known.fields['name']! });
  return isAllowed;
}

function changesOf(step: Step): readonly DocumentChange[] {
  const draft = judges.draft();
  allOf(step)(draft);
  return draft.changes();
}

it('holds all writes that the rules allow', ({ skip }) => {
  if (linesRun < lines.length) skip();
  const wanted = writesIn(readRules('firestore.rules'));
  const isTried = ({ place, method }: (typeof wanted)[number]) =>
    written.some(({ path, before }) => place.test(path) && method === (before ? 'update' : 'create'));
  expect(wanted.filter((write) => !isTried(write)).map(({ place, method }) => `${method} ${place}`)).toEqual([]);
});

/** Where documents may be created or changed. */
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

/** The same with what `never` adds, each under a name of its own. */
function worseThan(step: Step, { never = {} }: Line): ((draft: Draft) => void)[] {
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

function* spoiled(step: Step, { who, may }: Line) {
  for (const { path, before, after } of changesOf(step)) {
    if (!after) continue;
    const earlier = before?.fields ?? {};
    const versions = [
      ...spoiledVersions(earlier, after.fields, others(who)),
      ...burdenedVersions(earlier, after.fields),
    ];
    for (const { what, spoil, isIn, isJunk } of versions) {
      const write = (wrong: Draft): void => {
        allOf(step)(wrong);
        wrong.set(path, spoil(wrong.get(path)!.fields));
      };
      const isPutBack = () => {
        const stored = judges.becomes(write, path) ?? {};
        return isJunk || isPrivate(path) || !isIn(stored);
      };
      if (!may?.test(what)) yield { what: `${path.split('/')[0]}.${what}`, write, isPutBack };
    }
  }
}
