/*
 * Decides whether a parsed rules file allows an access. `allows` walks down the blocks whose
 * patterns match the path, and the first true condition for the method ends the search. Each block
 * and each function call gets a `Scope`, which links to the one around it and holds names as
 * functions, so that an error in a value appears only where the value is used. An evaluation error
 * makes just its own condition false. Counts and reads pile up in the judge over all calls, so a
 * count for a single access needs a new judge.
 */
import { operate } from './operations';
import { callMethod, callModule, isModule } from './methods';
import type { Block, Node, RuleFunction } from './syntax';
import {
  requireField,
  itemOf,
  listOf,
  DocumentPath,
  toBoolean,
  EvaluationError,
  fail,
  type RuleMap,
} from './rule-values';

export type RuleMethod = 'get' | 'list' | 'create' | 'update' | 'delete';

/** An access to check, and the data that the rules can read. */
export interface Question {
  readonly method: RuleMethod;
  /** The path from the root of the service. In a query without a filter by id, the document's id is undefined. */
  readonly path: readonly (string | undefined)[];
  readonly request: RuleMap;
  readonly resource: RuleMap | null;
  /** Returns a document as it is, or as it will be after the batch. */
  readonly read: (path: string, after: boolean) => RuleMap | undefined;
}

/** Evaluates a parsed rules file, and counts expressions as the hosted service does. */
export class Judge {
  /**
   * Paths without the database. A document read both as it is and as it will be after the batch
   * has two entries, the second ending in " after".
   */
  readonly reads = new Set<string>();
  expressions = 0;
  /** The last error in a condition. */
  reason = '';

  constructor(private readonly root: Block) {}

  allows(question: Question): boolean {
    return this.enter(this.root, question.path, new Scope(undefined, question));
  }

  /**
   * Matches the block's pattern with the start of the path and hands what is left to the inner
   * blocks. The block's own `allow`s count only if nothing is left: `/things/{id}` doesn't decide
   * about a document below it.
   */
  private enter(block: Block, path: Question['path'], outer: Scope): boolean {
    const scope = new Scope(outer, outer.question, block.functions);
    let left = path;
    for (const { name, holds } of block.path) {
      const [part, ...others] = left;
      // The length is checked because `part` alone is ambiguous: it is also undefined for the
      // unknown id in a query. Such an id matches a variable, but no fixed name.
      if (left.length === 0 || (holds === 'itself' && part !== name)) return false;
      if (holds === 'rest') scope.names.set(name, () => left);
      // Fails only when a condition uses the id, so a query can still be allowed by a rule that
      // doesn't need it.
      if (holds === 'one') scope.names.set(name, () => part ?? fail('the id of what a query finds'));
      left = holds === 'rest' ? [] : others;
    }
    if (left.length > 0) return block.inner.some((inner) => this.enter(inner, left, scope));
    // The method is compared first, so conditions for other methods are neither evaluated nor
    // counted.
    return block.allows.some(({ methods, when }) => covers(methods, scope.question.method) && this.isTrue(when, scope));
  }

  /**
   * An evaluation error counts as false, and the next `allow` still gets its turn. Other
   * exceptions are passed on, so that a defect in the program doesn't look like a denied access.
   */
  private isTrue(when: Node, scope: Scope): boolean {
    try {
      return toBoolean(this.value(when, scope));
    } catch (error) {
      if (!(error instanceof EvaluationError)) throw error;
      this.reason = error.message;
      return false;
    }
  }

  private value(node: Node, scope: Scope): unknown {
    // Every node counts once, whatever its kind: `1 == 1` is 3, the operation and its two values.
    // Some cases below add more.
    this.expressions += 1;
    const value = (inner: Node) => this.value(inner, scope);
    const values = (...inner: readonly Node[]) => this.values(inner, scope);
    switch (node.kind) {
      case 'value':
        return node.value;
      case 'name':
        return scope.find(node.name);
      case 'list':
        return values(...node.items);
      case 'map': {
        // Keys and values alternate in one list, so entry 1 has its key at 2 and its value at 3.
        // If a key is repeated, the last value wins.
        const found = values(...node.entries.flat());
        return Object.fromEntries(node.entries.map((_, index) => [String(found[index * 2]), found[index * 2 + 1]]));
      }
      case 'path': {
        // Fixed parts become nodes because they count as expressions too:
        // `/databases/$(database)/documents` is 4, one of them for the path itself.
        const parts = node.parts.map((part) => (typeof part === 'string' ? asNode(part) : part));
        return new DocumentPath(values(...parts).map(pathSegment));
      }
      case 'field':
        return requireField(value(node.of), node.name);
      case 'item': {
        const [of, at] = values(node.of, node.at);
        return itemOf(of, at);
      }
      case 'range': {
        const [of, from, to] = values(node.of, node.from, node.to);
        return (typeof of === 'string' ? of : listOf(of)).slice(Number(from), Number(to));
      }
      case 'not':
        return !toBoolean(value(node.of));
      case 'minus':
        return -Number(value(node.of));
      case 'choice': {
        // A choice costs one extra, and two more if it takes the second branch: `true ? true :
        // false` is 4, `false ? false : true` is 6.
        this.expressions += 1;
        if (toBoolean(value(node.test))) return value(node.yes);
        this.expressions += 2;
        return value(node.no);
      }
      case 'operation': {
        if (node.sign === '&&' || node.sign === '||') return this.join(node, node.sign === '||', scope);
        const [left, right] = values(node.left, node.right);
        return operate(node.sign, left, right);
      }
      case 'call':
        return this.call(node, scope);
    }
  }

  /** Evaluates and counts all nodes before it throws the first error. */
  private values(nodes: readonly Node[], scope: Scope): unknown[] {
    // With no resource, the target in `resource.data.x.size(1 + 1)` fails, but the three
    // expressions of `1 + 1` must still be counted. A single pass would stop before them.
    return nodes.map((node) => this.outcome(node, scope)).map((outcome) => outcome());
  }

  /** Evaluates a node immediately, but throws its error only if the value is used. */
  private outcome(node: Node, scope: Scope): () => unknown {
    try {
      const value = this.value(node, scope);
      return () => value;
    } catch (error) {
      if (!(error instanceof EvaluationError)) throw error;
      return () => {
        throw error;
      };
    }
  }

  /** Evaluates "&&" or "||". They can have a result even if one side is an error. `settles` is true for "||". */
  private join({ left, right }: Extract<Node, { kind: 'operation' }>, settles: boolean, scope: Scope): boolean {
    const first = this.outcome(left, scope);
    let failure: EvaluationError | undefined;
    try {
      // False settles "&&" and true settles "||", and then the right side is neither evaluated nor
      // counted. A left side that isn't a boolean is treated like one that failed.
      if (toBoolean(first()) === settles) return settles;
    } catch (error) {
      if (!(error instanceof EvaluationError)) throw error;
      failure = error;
    }
    // Only a right side that is needed costs this extra one: `1 == 1 || false` is 4, but `false ||
    // 1 == 1` is 6.
    this.expressions += 1;
    // A right side that settles the result hides an error on the left: `error || true` is true.
    // With `error || false`, the left error is thrown below.
    if (toBoolean(this.value(right, scope)) === settles) return settles;
    if (failure) throw failure;
    return !settles;
  }

  private call({ of, name, given }: Extract<Node, { kind: 'call' }>, scope: Scope): unknown {
    // Functions of the rules file come first, so they hide built-in ones of the same name.
    const own = of ? undefined : scope.functionNamed(name);
    if (own) return this.run(own.found, given, scope, own.home);
    // The module's name is not evaluated, so it adds nothing to the count.
    if (of?.kind === 'name' && isModule(of.name)) return callModule(of.name, name, this.values(given, scope));
    // `firestore.get` in the rules for files is the same as `get`.
    if (of && !(of.kind === 'name' && of.name === 'firestore')) {
      const [target, ...values] = this.values([of, ...given], scope);
      return callMethod(target, name, values);
    }
    const [first] = this.values(given, scope);
    switch (name) {
      case 'get':
      case 'getAfter':
        return this.read(first, name, scope) ?? fail(`no document ${pathText(first)}`);
      case 'exists':
      case 'existsAfter':
        return this.read(first, name, scope) !== undefined;
      case 'int':
        return /^\d+$/.test(String(first)) ? Number(first) : fail('not a whole number');
    }
    return fail(`the function "${name}"`);
  }

  private read(place: unknown, call: string, { question }: Scope): RuleMap | undefined {
    // `/databases/(default)/documents/things/x` becomes `things/x`. The read is recorded before
    // the lookup, so missing documents are included.
    const path = pathText(place);
    const after = call.endsWith('After');
    this.reads.add(after ? `${path} after` : path);
    return question.read(path, after);
  }

  /** Evaluates arguments and `let`s once, even if they are not used. */
  private run({ takes, lets, answer }: RuleFunction, given: readonly Node[], outside: Scope, home: Scope): unknown {
    // The scope continues the one where the function was declared, not the caller's. The body
    // therefore can't see the caller's variables, while the arguments are evaluated with them.
    const scope = new Scope(home, outside.question);
    takes.forEach((name, index) => scope.names.set(name, this.outcome(given[index]!, outside)));
    for (const [name, node] of lets) {
      this.expressions += 1;
      scope.names.set(name, this.outcome(node, scope));
    }
    return this.value(answer, scope);
  }
}

const asNode = (value: string): Node => ({ kind: 'value', value });

const covers = (methods: readonly string[], method: RuleMethod): boolean =>
  methods.includes(method) || methods.includes(method === 'get' || method === 'list' ? 'read' : 'write');

/**
 * A slash is refused because it would add levels to the path and lead to another document.
 */
const pathSegment = (value: unknown): string =>
  typeof value === 'string' && value !== '' && !value.includes('/') ? value : fail('not a part of a path');

/** Converts a path to text, without the name of the database. */
const pathText = (place: unknown): string =>
  place instanceof DocumentPath ? place.parts.slice(3).join('/') : fail('not a path');

class Scope {
  readonly names = new Map<string, () => unknown>();

  constructor(
    private readonly outer: Scope | undefined,
    readonly question: Question,
    private readonly functions: Block['functions'] = new Map(),
  ) {}

  find(name: string): unknown {
    // `found` is the function that gives the value, so a name that holds false or null is still
    // found.
    const found = this.names.get(name);
    if (found) return found();
    if (this.outer) return this.outer.find(name);
    // Reached only in the outermost scope, so a variable or argument with this name hides the
    // request.
    if (name === 'request') return this.question.request;
    return name === 'resource' ? this.question.resource : fail(`the name "${name}"`);
  }

  functionNamed(name: string): { readonly found: RuleFunction; readonly home: Scope } | undefined {
    const found = this.functions.get(name);
    return found ? { found, home: this } : this.outer?.functionNamed(name);
  }
}
