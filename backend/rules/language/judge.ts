import { operate } from './operations';
import { callMethod, callModule, isModule } from './methods';
import type { Block, Node, RuleFunction } from './syntax';
import { fieldOf, isOfType, itemOf, listOf, Place, truth, Unknown, unknown, type Bag } from './rule-values';

export type RuleMethod = 'get' | 'list' | 'create' | 'update' | 'delete';

/** One thing that somebody wants to do, with what the rules may look at. */
export interface Question {
  readonly method: RuleMethod;
  /** From the root of the service on. Queries leave the last part open, unless they look for ids. */
  readonly path: readonly (string | undefined)[];
  readonly request: Bag;
  readonly resource: Bag | null;
  /** Documents as they are, or as they will be after the whole batch. */
  readonly read: (path: string, after: boolean) => Bag | undefined;
}

/** Answers questions by a parsed rules file, and counts what the hosted service would. */
export class Judge {
  readonly reads = new Set<string>();
  expressions = 0;
  /** What kept the last question from a clear answer. */
  reason = '';

  constructor(private readonly root: Block) {}

  allows(question: Question): boolean {
    return this.enter(this.root, question.path, new Scope(undefined, question));
  }

  private enter(block: Block, path: Question['path'], outer: Scope): boolean {
    const scope = new Scope(outer, outer.question, block.functions);
    let left = path;
    for (const { name, holds } of block.path) {
      const [part, ...others] = left;
      if (left.length === 0 || (holds === 'itself' && part !== name)) return false;
      if (holds === 'rest') scope.names.set(name, () => left);
      if (holds === 'one') scope.names.set(name, () => part ?? unknown('the id of what a query finds'));
      left = holds === 'rest' ? [] : others;
    }
    if (left.length > 0) return block.inner.some((inner) => this.enter(inner, left, scope));
    return block.allows.some(({ methods, when }) => covers(methods, scope.question.method) && this.holds(when, scope));
  }

  private holds(when: Node, scope: Scope): boolean {
    try {
      return truth(this.value(when, scope));
    } catch (error) {
      if (!(error instanceof Unknown)) throw error;
      this.reason = error.message;
      return false;
    }
  }

  private value(node: Node, scope: Scope): unknown {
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
        const found = values(...node.entries.flat());
        return Object.fromEntries(node.entries.map((_, index) => [String(found[index * 2]), found[index * 2 + 1]]));
      }
      case 'path': {
        const parts = node.parts.map((part) => (typeof part === 'string' ? asNode(part) : part));
        return new Place(values(...parts).map(placePart));
      }
      case 'field':
        return fieldOf(value(node.of), node.name);
      case 'item': {
        const [of, at] = values(node.of, node.at);
        return itemOf(of, at);
      }
      case 'range': {
        const [of, from, to] = values(node.of, node.from, node.to);
        return (typeof of === 'string' ? of : listOf(of)).slice(Number(from), Number(to));
      }
      case 'not':
        return !truth(value(node.of));
      case 'minus':
        return -Number(value(node.of));
      case 'is':
        this.expressions += 1;
        return isOfType(value(node.of), node.type);
      case 'choice': {
        this.expressions += 1;
        if (truth(value(node.test))) return value(node.yes);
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

  /** Everything is worked out, and counted, before the first failure tells. */
  private values(nodes: readonly Node[], scope: Scope): unknown[] {
    return nodes.map((node) => this.outcome(node, scope)).map((outcome) => outcome());
  }

  /** Works the value out now; it may turn out later that nobody needs one that can't be told. */
  private outcome(node: Node, scope: Scope): () => unknown {
    try {
      const value = this.value(node, scope);
      return () => value;
    } catch (error) {
      if (!(error instanceof Unknown)) throw error;
      return () => {
        throw error;
      };
    }
  }

  /** One side can settle it, even if the other cannot be told. */
  private join({ left, right }: Extract<Node, { kind: 'operation' }>, settles: boolean, scope: Scope): boolean {
    const first = this.outcome(left, scope);
    let failure: Unknown | undefined;
    try {
      if (truth(first()) === settles) return settles;
    } catch (error) {
      if (!(error instanceof Unknown)) throw error;
      failure = error;
    }
    this.expressions += 1;
    if (truth(this.value(right, scope)) === settles) return settles;
    if (failure) throw failure;
    return !settles;
  }

  private call({ of, name, given }: Extract<Node, { kind: 'call' }>, scope: Scope): unknown {
    const own = of ? undefined : scope.functionNamed(name);
    if (own) return this.run(own.found, given, scope, own.home);
    if (of?.kind === 'name' && isModule(of.name)) return callModule(of.name, name, this.values(given, scope));
    // Rules for files reach the documents by the name of their service.
    if (of && !(of.kind === 'name' && of.name === 'firestore')) {
      const [target, ...values] = this.values([of, ...given], scope);
      return callMethod(target, name, values);
    }
    const [first] = this.values(given, scope);
    switch (name) {
      case 'get':
      case 'getAfter':
        return this.read(first, name, scope) ?? unknown(`no document ${placeText(first)}`);
      case 'exists':
      case 'existsAfter':
        return this.read(first, name, scope) !== undefined;
      case 'int':
        return /^\d+$/.test(String(first)) ? Number(first) : unknown('not a whole number');
    }
    return unknown(`the function "${name}"`);
  }

  private read(place: unknown, call: string, { question }: Scope): Bag | undefined {
    const path = placeText(place);
    const after = call.endsWith('After');
    this.reads.add(after ? `${path} after` : path);
    return question.read(path, after);
  }

  /** Arguments and `let`s are worked out once, whether or not they are used. */
  private run({ takes, lets, answer }: RuleFunction, given: readonly Node[], outside: Scope, home: Scope): unknown {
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

const placePart = (value: unknown): string =>
  typeof value === 'string' && value !== '' && !value.includes('/') ? value : unknown('not a part of a path');

/** Without the database's own name in front of it. */
const placeText = (place: unknown): string =>
  place instanceof Place ? place.parts.slice(3).join('/') : unknown('not a path');

class Scope {
  readonly names = new Map<string, () => unknown>();

  constructor(
    private readonly outer: Scope | undefined,
    readonly question: Question,
    private readonly functions: Block['functions'] = new Map(),
  ) {}

  find(name: string): unknown {
    const found = this.names.get(name);
    if (found) return found();
    if (this.outer) return this.outer.find(name);
    if (name === 'request') return this.question.request;
    return name === 'resource' ? this.question.resource : unknown(`the name "${name}"`);
  }

  functionNamed(name: string): { readonly found: RuleFunction; readonly home: Scope } | undefined {
    const found = this.functions.get(name);
    return found ? { found, home: this } : this.outer?.functionNamed(name);
  }
}
