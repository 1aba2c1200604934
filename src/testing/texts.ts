/** Lists the empty texts in a table that maps each language to its texts. */
export const emptyTexts = (table: Readonly<Record<string, object>>): string[] =>
  Object.entries(table).flatMap(([language, texts]) =>
    Object.entries(texts)
      .filter(([, text]) => typeof text === 'string' && text.trim() === '')
      .map(([name]) => `${language} ${name}`),
  );
