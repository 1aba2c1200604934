type Texts<Field extends string> = Readonly<Partial<Record<Field, string>>>;

/** The order of a language's dictionary. */
export const dictionaryOrder = new Intl.Collator().compare;

/** As people count: "Divisão 2" comes before "divisao 10"; case and accents make no difference. */
export const naturalOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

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
