/** The order of a language's dictionary. */
export const dictionaryOrder = new Intl.Collator().compare;

/** As people count: "Divisão 2" comes before "divisao 10"; case and accents make no difference. */
export const naturalOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;
