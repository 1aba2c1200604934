/*
 * Turns the text of a rules file into the tree of blocks and expressions that `Judge` evaluates.
 * Each function reads one construct from the shared `Tokens` and leaves the position just behind
 * it, so the order of the calls is the grammar. Expressions go from `readExpression` through
 * operators and unary signs to single values, and come back to it inside brackets. The first
 * unexpected token ends the parsing with a `SyntaxError`.
 */
import { isMethod, problemOf } from './methods';
import type { Block, Node, PathPart, RuleFunction } from './syntax';
import { Tokens } from './rule-tokens';

/** Parses a rules file. It only supports the syntax that our rules use. */
export function parseRules(source: string): Block {
  const tokens = new Tokens(source);
  tokens.expect('rules_version', '=');
  tokens.literal();
  tokens.expect(';', 'service');
  while (tokens.next !== '{') tokens.take();
  // The root has an empty pattern, so it uses up no part of the path.
  const root = readBlock(tokens, []);
  if (tokens.next) tokens.fail('the end');
  return root;
}

function readBlock(tokens: Tokens, path: Block['path']): Block {
  const functions = new Map<string, RuleFunction>();
  const allows: Block['allows'][number][] = [];
  const inner: Block[] = [];
  tokens.expect('{');
  while (!tokens.takeIf('}')) {
    // The pattern is an argument and so is read before the block that follows it. The inner call
    // also takes its own closing brace, so the next `}` here ends this block.
    if (tokens.takeIf('match')) inner.push(readBlock(tokens, readPattern(tokens)));
    else if (tokens.takeIf('function')) functions.set(tokens.word(), readFunction(tokens));
    else if (tokens.takeIf('allow')) allows.push(readAllow(tokens));
    else tokens.fail('"match", "function" or "allow"');
  }
  return { path, functions, allows, inner };
}

function readPattern(tokens: Tokens): PathPart[] {
  const parts: PathPart[] = [];
  while (tokens.takeIf('/')) {
    if (!tokens.takeIf('{')) {
      parts.push({ name: readPathWord(tokens), holds: 'itself' });
      continue;
    }
    const name = tokens.word();
    const holds = tokens.takeIf('=') ? 'rest' : 'one';
    // The tokenizer has no sign for `**`, so it arrives as two tokens.
    if (holds === 'rest') tokens.expect('*', '*');
    tokens.expect('}');
    parts.push({ name, holds });
  }
  return parts;
}

/** Names in paths can contain hyphens: "profile-avatars". */
function readPathWord(tokens: Tokens): string {
  let word = tokens.word();
  // A word token has no hyphen, so "profile-avatars" arrives as three tokens and is put together
  // again.
  while (tokens.takeIf('-')) word += `-${tokens.word()}`;
  return word;
}

function readAllow(tokens: Tokens): Block['allows'][number] {
  const methods = [tokens.word()];
  while (tokens.takeIf(',')) methods.push(tokens.word());
  tokens.expect(':', 'if');
  const when = readExpression(tokens);
  tokens.expect(';');
  return { methods, when };
}

function readFunction(tokens: Tokens): RuleFunction {
  tokens.expect('(');
  const takes = tokens.list(')', () => tokens.word());
  tokens.expect('{');
  // The order is kept because a `let` can use the ones before it.
  const lets: [string, Node][] = [];
  while (tokens.takeIf('let')) {
    const name = tokens.word();
    tokens.expect('=');
    lets.push([name, readExpression(tokens)]);
    tokens.expect(';');
  }
  tokens.expect('return');
  const answer = readExpression(tokens);
  tokens.expect(';', '}');
  return { takes, lets, answer };
}

function readExpression(tokens: Tokens): Node {
  const test = readOperation(tokens, 0);
  if (!tokens.takeIf('?')) return test;
  const yes = readExpression(tokens);
  tokens.expect(':');
  // The last branch reads a whole expression, so `a ? b : c ? d : e` means `a ? b : (c ? d : e)`.
  return { kind: 'choice', test, yes, no: readExpression(tokens) };
}

/** Operators by precedence, lowest first. */
const binding = [['||'], ['&&'], ['==', '!='], ['<', '<=', '>', '>=', 'in'], ['+', '-'], ['*']];
/**
 * Gives 1 for `||` up to 6 for `*`, and 0 for any other token or the end of the source, which ends
 * the loop in `readOperation`.
 */
const strengthOf = (sign: string): number => binding.findIndex((signs) => signs.includes(sign)) + 1;

/**
 * Takes operators only while they bind more strongly than `looserThan`. In `1 + 2 * 3`, the right
 * side of `+` is read with 5, so it takes `*` with 6. In `5 - 2 - 1`, the second `-` is not above
 * 5 and is left to the outer loop, which gives `(5 - 2) - 1`.
 */
function readOperation(tokens: Tokens, looserThan: number): Node {
  let left = readUnary(tokens);
  for (let sign = tokens.next; strengthOf(sign) > looserThan; sign = tokens.next) {
    tokens.take();
    left = { kind: 'operation', sign, left, right: readOperation(tokens, strengthOf(sign)) };
  }
  return left;
}

function readUnary(tokens: Tokens): Node {
  // The operand includes all fields, calls and indexes behind it, but no binary operator: `!a.b ==
  // c` is `(!a.b) == c`.
  if (tokens.takeIf('!')) return { kind: 'not', of: readUnary(tokens) };
  if (tokens.takeIf('-')) return { kind: 'minus', of: readUnary(tokens) };
  let node = readValue(tokens);
  for (;;) {
    if (tokens.takeIf('.')) {
      const name = tokens.word();
      node = tokens.takeIf('(') ? readCall(tokens, node, name) : { kind: 'field', of: node, name };
    } else if (tokens.takeIf('[')) {
      const at = readExpression(tokens);
      node = tokens.takeIf(':')
        ? { kind: 'range', of: node, from: at, to: readExpression(tokens) }
        : { kind: 'item', of: node, at };
      tokens.expect(']');
    } else return node;
  }
}

function readCall(tokens: Tokens, of: Node, name: string): Node {
  // The type of the target is not known yet, so a method of any type passes here. `callMethod`
  // checks later whether it suits the value.
  if (!isMethod(name)) tokens.fail(`a documented method instead of "${name}"`);
  const given = tokens.list(')', () => readExpression(tokens));
  // Only literal arguments can be checked now. A computed pattern is checked when the rule is
  // evaluated.
  const problem = problemOf(
    name,
    given.map((node) => (node.kind === 'value' ? node.value : undefined)),
  );
  if (problem) tokens.fail(`documented syntax instead of ${problem}`);
  return { kind: 'call', of, name, given };
}

function readValue(tokens: Tokens): Node {
  const literal = tokens.literal();
  // Compared with undefined, because 0 and an empty text are values as well.
  if (literal !== undefined) return { kind: 'value', value: literal };
  if (tokens.next === '/') return readPath(tokens);
  if (tokens.takeIf('(')) {
    const inner = readExpression(tokens);
    tokens.expect(')');
    // Brackets leave no node behind, so they don't add to the count of expressions.
    return inner;
  }
  if (tokens.takeIf('[')) return { kind: 'list', items: tokens.list(']', () => readExpression(tokens)) };
  if (tokens.takeIf('{')) {
    const readEntry = (): [Node, Node] => {
      const key = readExpression(tokens);
      tokens.expect(':');
      return [key, readExpression(tokens)];
    };
    return { kind: 'map', entries: tokens.list('}', readEntry) };
  }
  const name = tokens.word();
  if (name === 'true' || name === 'false') return { kind: 'value', value: name === 'true' };
  if (name === 'null') return { kind: 'value', value: null };
  // The function's name is not checked here, since it may be declared later in the file. An
  // unknown one fails only when it is evaluated.
  return tokens.takeIf('(')
    ? { kind: 'call', name, given: tokens.list(')', () => readExpression(tokens)) }
    : { kind: 'name', name };
}

/** The path of a document: "/databases/$(database)/documents/clubs/$(clubId)". */
function readPath(tokens: Tokens): Node {
  const parts: (string | Node)[] = [];
  while (tokens.takeIf('/')) {
    if (tokens.takeIf('$(')) {
      parts.push(readExpression(tokens));
      tokens.expect(')');
    } else if (tokens.takeIf('(')) {
      // The brackets stay part of the name, as in `(default)`.
      parts.push(`(${tokens.word()})`);
      tokens.expect(')');
    } else parts.push(tokens.word());
  }
  return { kind: 'path', parts };
}
