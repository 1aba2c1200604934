/*
 * Checks that `Judge` counts the expressions of a condition exactly, and that an update is judged
 * by the stored document. Each condition is put into a small rules file and judged locally first.
 * If `hosted` is there, the condition is also padded up to the limit and to one past it, so that
 * two real answers confirm the count. The tests share `hosted`, so each sets its own rules with
 * `judgeBy` before it writes.
 */
import { beforeAll, expect, it } from 'vitest';

import { Draft } from '../../documents/documents';
import { HostedDocuments } from '../../testing/hosted-documents';
import { World } from '../../world';
import { Judge } from './judge';
import { parseRules } from './parse';

let hosted: HostedDocuments | undefined;
beforeAll(async () => {
  // `rulesWith` is a constant declared further down. The hook can use it only because it runs
  // after the whole module is evaluated.
  hosted = await HostedDocuments.open(rulesWith('true'));
});

const rulesWith = (condition: string) => `rules_version = '2';
  service cloud.firestore {
    match /databases/{database}/documents {
      function eitherWay(value) { let unused = 1 + 1; return true; }
      function isOne(value) { return value == 1 && value == 1; }
      match /things/{id} {
        allow create: if ${condition};
        allow update: if resource.data.x == 2 && ${filling(900)} && ${filling(900)} || resource.data.x == 1;
      }
    }
  }`;

function countOf(condition: string): number {
  const judge = new Judge(parseRules(rulesWith(condition)));
  const path = ['databases', '(default)', 'documents', 'things', 'x'];
  const request = { auth: null, resource: { data: {} } };
  expect(judge.allows({ method: 'create', path, request, resource: null, read: () => undefined })).toBe(true);
  return judge.expressions;
}

/** A condition that is true and counts as this number of expressions. */
function filling(parts: number): string {
  // Joining n times `true` counts as 3n - 2: one for each value and two for each `&&`. `!false`
  // counts one more than `true` and makes up the rest. For 900, that is 300 values, two of them
  // `!false`: 3 * 300 - 2 + 2.
  const trues = Math.floor((parts + 2) / 3);
  const others = parts + 2 - trues * 3;
  const join = (from: number, to: number): string => {
    const middle = (from + to) >> 1;
    if (to - from > 1) return `(${join(from, middle)} && ${join(middle, to)})`;
    return from < others ? '!false' : 'true';
  };
  return join(0, trues);
}

// The emulator rejects a rule with one expression too many, so each count is exact.
it.each([
  ['1 == 1', 3],
  ['(1 == 1 || false)', 4],
  ['(false || 1 == 1)', 6],
  ['(resource.data.x == 1 || true)', 8],
  ['(resource.data.x.size(1 + 1) == 1 || true)', 12],
  ['(true ? true : false)', 4],
  ['(false ? false : true)', 6],
  ['1 in [1, 2]', 5],
  ["{ 'a': 1 }.get('a', 0) == 1", 8],
  ["'ab'[0:1] == 'a'", 6],
  ["id.replace('y', 'z') == 'x'", 6],
  ['timestamp.date(2030, 1, 1) != null', 6],
  ["!exists(/databases/$(database)/documents/things/$('a' + 'b'))", 10],
  ['isOne(2 - 1)', 12],
  ['eitherWay(resource.data.x)', 9],
])('counts %s as %i expressions, like the emulator', async (condition, parts) => {
  expect(countOf(condition)).toBe(parts);
  if (!hosted) return;
  const { documents } = new World('parts');
  const draft = new Draft(documents);
  draft.set('things/x', {});
  const answers = [];
  // The joining `&&` adds two, so the totals are 1000 and 1001. For `1 == 1`, which counts as 3,
  // that is 3 + 2 + 995 and 3 + 2 + 996.
  for (const left of [998 - parts, 999 - parts]) {
    await hosted.judgeBy(rulesWith(`${condition} && ${filling(left)}`));
    answers.push(await hosted.write(undefined, draft.changes(), documents));
  }
  expect(answers).toEqual([true, false]);
});

it('judges an update by the stored document, although the emulator also reports an exceeded limit without it', async () => {
  if (!hosted) return;
  await hosted.judgeBy(rulesWith('true'));
  const { documents } = new World('parts');
  const answers = [];
  // With 1, the first `&&` stops early and the last comparison allows the write. With 2, the
  // fillings exceed the limit. With 3, neither side is true.
  for (const x of [1, 2, 3]) {
    const stored = new Draft(documents);
    stored.set('things/x', { x });
    documents.apply(stored);
    await hosted.keepUp(documents);
    const draft = new Draft(documents);
    draft.set('things/x', { x, y: 1 });
    answers.push(await hosted.write(undefined, draft.changes(), documents));
  }
  expect(answers).toEqual([true, false, false]);
});
