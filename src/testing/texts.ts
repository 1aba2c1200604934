/** Names the texts that a language lacks; a table keeps one record of texts for each language. */
export const emptyTexts = (table: Readonly<Record<string, object>>): string[] =>
  Object.entries(table).flatMap(([language, texts]) =>
    Object.entries(texts)
      .filter(([, text]) => typeof text === 'string' && text.trim() === '')
      .map(([name]) => `${language} ${name}`),
  );
