type Texts<Field extends string> = Readonly<Partial<Record<Field, string>>>;

type Order = (a: string, b: string) => number;

/** The letter there without case and accent, 1 where the text has ended, and 0 for all that takes more to place. */
function letterAt(text: string, at: number, withDigits: boolean): number {
  if (at === text.length) return 1;
  const code = text.charCodeAt(at);
  const letter = (code < 128 ? code : text.charAt(at).normalize('NFD').charCodeAt(0)) | 32;
  return (letter >= 97 && letter <= 122) || (withDigits && code >= 48 && code <= 57) ? letter : 0;
}

/**
 * The browser's own order takes a phone a while to make, and most texts differ in a letter first: it is made for the
 * others.
 */
function orderOf(options: Intl.CollatorOptions = {}): Order {
  let order: Order | undefined;
  const withDigits = !options.numeric;
  return (a, b) => {
    if (a === b) return 0;
    let at = 0;
    while (at < a.length && a[at] === b[at]) at += 1;
    const [inA, inB] = [letterAt(a, at, withDigits), letterAt(b, at, withDigits)];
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
