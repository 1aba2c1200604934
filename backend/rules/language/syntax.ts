export type Node =
  | { readonly kind: 'value'; readonly value: null | boolean | number | string }
  | { readonly kind: 'name'; readonly name: string }
  | { readonly kind: 'list'; readonly items: readonly Node[] }
  | { readonly kind: 'map'; readonly entries: readonly (readonly [key: Node, value: Node])[] }
  | { readonly kind: 'path'; readonly parts: readonly (string | Node)[] }
  | { readonly kind: 'field'; readonly of: Node; readonly name: string }
  | { readonly kind: 'item'; readonly of: Node; readonly at: Node }
  | { readonly kind: 'range'; readonly of: Node; readonly from: Node; readonly to: Node }
  | { readonly kind: 'call'; readonly of?: Node; readonly name: string; readonly given: readonly Node[] }
  | { readonly kind: 'not' | 'minus'; readonly of: Node }
  | { readonly kind: 'operation'; readonly sign: string; readonly left: Node; readonly right: Node }
  | { readonly kind: 'choice'; readonly test: Node; readonly yes: Node; readonly no: Node };

export interface RuleFunction {
  readonly takes: readonly string[];
  readonly lets: readonly (readonly [name: string, value: Node])[];
  readonly answer: Node;
}

export interface PathPart {
  readonly name: string;
  /** "clubPlayers" matches itself, "{id}" one segment, and "{file=**}" all remaining ones. */
  readonly holds: 'itself' | 'one' | 'rest';
}

/** A `match` with its content. */
export interface Block {
  readonly path: readonly PathPart[];
  readonly functions: ReadonlyMap<string, RuleFunction>;
  readonly allows: readonly { readonly methods: readonly string[]; readonly when: Node }[];
  readonly inner: readonly Block[];
}
