import type { AppLanguage } from '../language/app-language';
import type { RefusalReason } from './refusals.texts';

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

/** Why a server function has said no: decide by this, never by the words that people read. */
export function reasonOf(failure: unknown): RefusalReason | undefined {
  const { details } = Object(failure) as { readonly details?: { readonly reason?: unknown } };
  return typeof details?.reason === 'string' ? (details.reason as RefusalReason) : undefined;
}
