import type { AppLanguage } from '../language/app-language';

type ValuesOf<Line> = Line extends (...values: infer Values) => string ? Values : [];

/**
 * This app says no, by a line of a typed table. The message stays Portuguese for whoever called; `failureText` says it
 * in the language of who reads it.
 *
 *     throw new Refusal(chatRefusals, 'archived');
 */
export class Refusal<Texts, Reason extends keyof Texts> extends Error {
  readonly wordsIn: (language: AppLanguage) => string;

  constructor(table: Readonly<Record<AppLanguage, Texts>>, reason: Reason, ...values: ValuesOf<Texts[Reason]>) {
    const wordsIn = (language: AppLanguage): string => {
      const line = table[language][reason];
      return typeof line === 'function' ? line(...values) : String(line);
    };
    super(wordsIn('pt-PT'));
    this.wordsIn = wordsIn;
  }
}
