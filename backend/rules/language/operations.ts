import { Timestamp } from '../../documents/values';
import { holds, Holding, isBag, isSame, unknown } from './rule-values';

/** All signs that join two values but "&&" and "||", which need not know both. */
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
      return typeof left === 'number' && typeof right === 'number' ? left * right : unknown('not numbers');
    default:
      return compare(sign, sizeOf(left), sizeOf(right));
  }
}

function isIn(value: unknown, within: unknown): boolean {
  if (within instanceof Holding) return isSame(within.value, value) || unknown('what else the list holds');
  return isBag(within) ? Object.hasOwn(within, String(value)) : holds(within, value);
}

function add(left: unknown, right: unknown, times: 1 | -1): unknown {
  if (typeof left === 'string' && typeof right === 'string') return left + right;
  if (typeof left === 'number' && typeof right === 'number') return left + right * times;
  return unknown('values that cannot be added');
}

const sizeOf = (value: unknown): unknown => (value instanceof Timestamp ? value.toDate() : value);

function compare(sign: string, left: unknown, right: unknown): boolean {
  const isDate = left instanceof Date && right instanceof Date;
  const isPlain = typeof left === typeof right && (typeof left === 'number' || typeof left === 'string');
  if (!isDate && !isPlain) return unknown('values without an order');
  // Only kinds that the language itself can order are left.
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
  return unknown(`the sign ${sign}`);
}
