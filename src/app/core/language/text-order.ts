type Texts<Field extends string> = Readonly<Partial<Record<Field, string>>>;

type Order = (a: string, b: string) => number;

/** The letter there, whatever its case; 0 for all that has its own place in some language. */
function plainLetterAt(text: string, at: number): number {
  const code = text.charCodeAt(at) | 32;
  return code >= 97 && code <= 122 ? code : 0;
}

/**
 * The browser's own order takes a phone a while to make, and most names differ in a plain letter first: it is made for
 * the others.
 */
function orderOf(options?: Intl.CollatorOptions): Order {
  let order: Order | undefined;
  return (a, b) => {
    if (a === b) return 0;
    let at = 0;
    while (at < a.length && a[at] === b[at]) at += 1;
    const [inA, inB] = [plainLetterAt(a, at), plainLetterAt(b, at)];
    if (inA && inB && inA !== inB) return inA - inB;
    order ??= new Intl.Collator(undefined, options).compare;
    return order(a, b);
  };
}

/** The order of a language's dictionary. */
export const dictionaryOrder = orderOf();

/** As people count: "Divisão 2" comes before "divisao 10"; case and accents make no difference. */
export const naturalOrder = orderOf({ numeric: true, sensitivity: 'base' });

/** Orders records by the first of these fields that differs; a missing text comes first. */
export const byField =
  <Field extends string>(...fields: readonly Field[]) =>
  (a: Texts<Field>, b: Texts<Field>): number => {
    for (const field of fields) {
      const order = dictionaryOrder(a[field] ?? '', b[field] ?? '');
      if (order !== 0) return order;
    }
    return 0;
  };

/** What is no time counts as long ago. */
export const timeOf = (text: string | undefined): number => Date.parse(text ?? '') || 0;

export const latestFirst =
  <Field extends string>(field: Field) =>
  (a: Texts<Field>, b: Texts<Field>): number =>
    timeOf(b[field]) - timeOf(a[field]);
