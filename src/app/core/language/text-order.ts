type Texts<Field extends string> = Readonly<Partial<Record<Field, string>>>;

type Order = (a: string, b: string) => number;

/**
 * The character code of a plain letter or digit, without case and accent. 1 at the end of the text, 0 for any other
 * character.
 */
function letterAt(text: string, at: number, withDigits: boolean): number {
  if (at === text.length) return 1;
  const code = text.charCodeAt(at);
  const letter = (code < 128 ? code : text.charAt(at).normalize('NFD').charCodeAt(0)) | 32;
  return (letter >= 97 && letter <= 122) || (withDigits && code >= 48 && code <= 57) ? letter : 0;
}

/**
 * Returns a function that compares two texts. It creates a collator only if plain letters do not decide the order,
 * because that is slow on phones.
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

export const dictionaryOrder = orderOf();

/** Compares two texts: "Divisão 2" comes before "divisao 10". Ignores case and accents. */
export const naturalOrder = orderOf({ numeric: true, sensitivity: 'base' });

/** Returns a function that compares two records by the first of these fields that differs. Missing texts come first. */
export const byField =
  <Field extends string>(...fields: readonly Field[]) =>
  (a: Texts<Field>, b: Texts<Field>): number => {
    for (const field of fields) {
      const order = dictionaryOrder(a[field] ?? '', b[field] ?? '');
      if (order !== 0) return order;
    }
    return 0;
  };

/** The time in milliseconds, or 0 if it is missing or invalid. */
export const timeOf = (text: string | undefined): number => Date.parse(text ?? '') || 0;

export const latestFirst =
  <Field extends string>(field: Field) =>
  (a: Texts<Field>, b: Texts<Field>): number =>
    timeOf(b[field]) - timeOf(a[field]);
