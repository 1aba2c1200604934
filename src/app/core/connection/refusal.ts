import type { AppLanguage, InLanguages } from '../language/app-language';
import type { RefusalReason } from './refusals.texts';

type ValuesOf<Line> = Line extends (...values: infer Values) => string ? Values : [];

/**
 * An error of this app with a text for users. The message is Portuguese; `failureText` returns the user's language.
 *
 *     throw new Refusal(chatRefusals, 'archived');
 */
export class Refusal<Texts, Reason extends keyof Texts> extends Error {
  readonly wordsIn: (language: AppLanguage) => string;

  constructor(
    table: InLanguages<Texts>,
    readonly reason: Reason,
    ...values: ValuesOf<Texts[Reason]>
  ) {
    const wordsIn = (language: AppLanguage): string => {
      const line = table[language][reason];
      return typeof line === 'function' ? line(...values) : String(line);
    };
    super(wordsIn('pt-PT'));
    this.wordsIn = wordsIn;
  }
}

/** Returns why a server function has refused a call. Compare this reason, never the message of the error. */
export function reasonOf(failure: unknown): RefusalReason | undefined {
  const { details } = Object(failure) as { readonly details?: { readonly reason?: unknown } };
  return typeof details?.reason === 'string' ? (details.reason as RefusalReason) : undefined;
}
