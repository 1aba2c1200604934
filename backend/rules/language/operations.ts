/*
 * Calculates the result of a binary operator from two values that `Judge` has already evaluated.
 * `operate` picks the helper by sign, and the signs it doesn't list go to `compare`, which turns
 * down unknown ones. Values of unsuitable types fail instead of being converted as JavaScript
 * would do.
 */
import { Timestamp } from '../../documents/values';
import { contains, PartialList, isMap, isSame, fail } from './rule-values';

/** All binary operators except "&&" and "||", which don't need both values. */
export function operate(sign: string, left: unknown, right: unknown): unknown {
  switch (sign) {
    case '==':
      return isSame(left, right);
    case '!=':
      return !isSame(left, right);
    case 'in':
      return isIn(left, right);
    case '+':
      return add(left, right, 1);
    case '-':
      return add(left, right, -1);
    case '*':
      return typeof left === 'number' && typeof right === 'number' ? left * right : fail('not numbers');
    default:
      return compare(sign, sizeOf(left), sizeOf(right));
  }
}

function isIn(value: unknown, within: unknown): boolean {
  // Only one item is known, so a match is true, but a mismatch is an error and not false.
  if (within instanceof PartialList) return isSame(within.value, value) || fail('what else the list holds');
  // In a map, `in` looks for a key, not a value: `'a' in { 'a': 1 }` is true.
  return isMap(within) ? Object.hasOwn(within, String(value)) : contains(within, value);
}

function add(left: unknown, right: unknown, times: 1 | -1): unknown {
  if (typeof left === 'string' && typeof right === 'string') return left + right;
  if (typeof left === 'number' && typeof right === 'number') return left + right * times;
  return fail('values that cannot be added');
}

const sizeOf = (value: unknown): unknown => (value instanceof Timestamp ? value.toDate() : value);

function compare(sign: string, left: unknown, right: unknown): boolean {
  // Both sides must be of the same type: `1 < '2'` fails, although JavaScript would compare the
  // two as numbers.
  const isDate = left instanceof Date && right instanceof Date;
  const isPlain = typeof left === typeof right && (typeof left === 'number' || typeof left === 'string');
  if (!isDate && !isPlain) return fail('values without an order');
  // Only numbers, texts and dates are left.
  const [a, b] = [left as number, right as number];
  switch (sign) {
    case '<':
      return a < b;
    case '<=':
      return a <= b;
    case '>':
      return a > b;
    case '>=':
      return a >= b;
  }
  return fail(`the sign ${sign}`);
}
