import { expect, it } from 'vitest';

import { parseRules } from './language/parse';
import type { Block, Node } from './language/syntax';
import { readRules, rulesText } from './rules-file';

/** Limits of the hosted service, from its documentation. The emulator checks only some of them. */
const limits = { bytes: 256 * 1024, matches: 10, names: 20, calls: 20, takes: 7, lets: 10 };

type Functions = Block['functions'];

function sizesOf(block: Block, above: readonly Functions[] = [], depth = 0, names = 0): (typeof limits)[] {
  const known = [block.functions, ...above];
  const own = [...block.functions.values()];
  const here = names + block.path.filter(({ holds }) => holds !== 'itself').length;
  const most = (counts: readonly number[]) => Math.max(0, ...counts);
  const size = {
    bytes: 0,
    matches: depth,
    names: here,
    calls: most(block.allows.map(({ when }) => callsIn(when, known))),
    takes: most(own.map(({ takes }) => takes.length)),
    lets: most(own.map(({ lets }) => lets.length)),
  };
  return [size, ...block.inner.flatMap((inner) => sizesOf(inner, known, depth + 1, here))];
}

/** The maximum depth of function calls. Unknown names must be functions of the service. */
function callsIn(node: Node, known: readonly Functions[]): number {
  const inner = Object.values(node).flat(3).filter(isNode);
  const below = Math.max(0, ...inner.map((one) => callsIn(one, known)));
  if (node.kind !== 'call' || node.of) return below;
  const home = known.findIndex((functions) => functions.has(node.name));
  const called = known[home]?.get(node.name);
  if (!called) {
    expect(['get', 'getAfter', 'exists', 'existsAfter', 'int']).toContain(node.name);
    return below;
  }
  const within = [called.answer, ...called.lets.map(([, value]) => value)];
  return Math.max(below, 1 + Math.max(...within.map((one) => callsIn(one, known.slice(home)))));
}

const isNode = (value: unknown): value is Node => typeof value === 'object' && value !== null && 'kind' in value;

it.each(['firestore.rules', 'storage.rules'])('%s stays at half of the limits of the service', (name) => {
  const sizes = [{ ...limits, bytes: Buffer.byteLength(rulesText(name)) }, ...sizesOf(readRules(name))];
  const [{ bytes }, ...blocks] = sizes as [typeof limits, ...(typeof limits)[]];
  expect(bytes).toBeLessThanOrEqual(limits.bytes / 2);
  for (const what of ['matches', 'names', 'calls', 'takes', 'lets'] as const) {
    expect(Math.max(...blocks.map((block) => block[what])), what).toBeLessThanOrEqual(limits[what] / 2);
  }
});

it.each([
  ["id.replace('^(.+)-season-1$', '$1') == 'x'", '"$1"'],
  ["id.replace('a', '\\\\1') == 'x'", 'in the place of a pattern'],
  ["id.matches('(?i)a')", 'the pattern'],
  ["id.matches('(?=a)a')", 'the pattern'],
  ["id.matches('(a)\\\\1')", 'the pattern'],
  ["id.matches('\\\\bid')", 'the pattern'],
  ["id.matches('a*+')", 'the pattern'],
  ["id.startsWith('a')", '"startsWith"'],
  ["[id].contains('a')", '"contains"'],
])('rejects undocumented syntax: %s', (condition, why) => {
  const source = `rules_version = '2'; service cloud.firestore { match /a/{id} { allow get: if ${condition}; } }`;
  expect(() => parseRules(source)).toThrow(why);
});
