import { operate } from './operations';
import { callMethod, callModule, isModule } from './methods';
import type { Block, Node, RuleFunction } from './syntax';
import { fieldOf, isOfType, itemOf, listOf, Place, truth, Unknown, unknown, type Bag } from './values';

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
    switch (node.kind) {
      case 'value':
        return node.value;
      case 'name':
        return scope.find(node.name);
      case 'list':
        return node.items.map(value);
      case 'map':
        return Object.fromEntries(node.entries.map(([key, inner]) => [String(value(key)), value(inner)]));
      case 'path':
        return new Place(node.parts.map((part) => (typeof part === 'string' ? part : placePart(value(part)))));
      case 'field':
        return fieldOf(value(node.of), node.name);
      case 'item':
        return itemOf(value(node.of), value(node.at));
      case 'range': {
        const of = value(node.of);
        return (typeof of === 'string' ? of : listOf(of)).slice(Number(value(node.from)), Number(value(node.to)));
      }
      case 'not':
        return !truth(value(node.of));
      case 'minus':
        return -Number(value(node.of));
      case 'is':
        return isOfType(value(node.of), node.type);
      case 'choice':
        return value(truth(value(node.test)) ? node.yes : node.no);
      case 'operation':
        if (node.sign === '&&' || node.sign === '||') return this.join(node, node.sign === '||', scope);
        return operate(node.sign, value(node.left), value(node.right));
      case 'call':
        return this.call(node, scope);
    }
  }

  /** One side can settle it, even if the other cannot be told. */
  private join({ left, right }: Extract<Node, { kind: 'operation' }>, settles: boolean, scope: Scope): boolean {
    let failure: Unknown | undefined;
    for (const side of [left, right]) {
      try {
        if (truth(this.value(side, scope)) === settles) return settles;
      } catch (error) {
        if (!(error instanceof Unknown)) throw error;
        failure = error;
      }
    }
    if (failure) throw failure;
    return !settles;
  }

  private call({ of, name, given }: Extract<Node, { kind: 'call' }>, scope: Scope): unknown {
    const own = of ? undefined : scope.functionNamed(name);
    if (own) return this.run(own.found, given, scope, own.home);
    const values = given.map((one) => this.value(one, scope));
    if (of?.kind === 'name' && isModule(of.name)) return callModule(of.name, name, values);
    // Rules for files reach the documents by the name of their service.
    if (of && !(of.kind === 'name' && of.name === 'firestore')) return callMethod(this.value(of, scope), name, values);
    const [first] = values;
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

  /** Arguments and `let`s are worked out when they are used, and then once. */
  private run({ takes, lets, answer }: RuleFunction, given: readonly Node[], outside: Scope, home: Scope): unknown {
    const scope = new Scope(home, outside.question);
    const set = (name: string, node: Node, of: Scope) => {
      let known: { readonly value: unknown } | undefined;
      scope.names.set(name, () => (known ??= { value: this.value(node, of) }).value);
    };
    takes.forEach((name, index) => set(name, given[index]!, outside));
    for (const [name, node] of lets) set(name, node, scope);
    return this.value(answer, scope);
  }
}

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
