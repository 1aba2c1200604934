import { preferredLanguage } from '../language/preferred-language';
import { isBackendConfigured, openedAuth } from './backend-connection';
import { codeOf, judgeFailure, newReleaseCode } from './failure.rules';
import { failureTexts } from './failure.texts';
import { Refusal } from './refusal';

/**
 * Explains a caught error in one line, in the user's language:
 *
 *     } catch (failure) {
 *       error.set(failureText(failure, texts().saveError));
 *     }
 *
 * `fallback` says what failed if the cause is unknown. Never show `error.message`.
 */
export function failureText(failure: unknown, fallback?: string, language = preferredLanguage()): string {
  if (failure instanceof Refusal) return failure.wordsIn(language);
  const { kind, sentence } = judgeFailure(failure);
  if (sentence) return sentence;
  const texts = failureTexts[language];
  if (codeOf(failure) === newReleaseCode) return texts.release;
  // The database uses the same code for signed-out users and for missing rights.
  if (kind === 'rights' && isBackendConfigured() && !openedAuth()?.currentUser) return texts.session;
  return (kind === 'unknown' && fallback) || texts[kind];
}
