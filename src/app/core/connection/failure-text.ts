import { preferredLanguage } from '../language/preferred-language';
import { isBackendConfigured, openedAuth } from './backend-connection';
import { judgeFailure, newReleaseCode } from './failure.rules';
import { failureTexts } from './failure.texts';
import { Refusal } from './refusal';

/**
 * What people read when something has failed: one line in their language that says what to do.
 *
 *     } catch (failure) {
 *       error.set(failureText(failure, texts().saveError));
 *     }
 *
 * Give it whatever was caught. What the server functions and this app refuse with comes from their tables, in the
 * reader's language; a lost connection, an ended session, a missing right, a late answer and a part of the app that did
 * not load have a line each. `fallback` says what failed where nothing is known about why. Never show `error.message`.
 */
export function failureText(failure: unknown, fallback?: string, language = preferredLanguage()): string {
  if (failure instanceof Refusal) return failure.wordsIn(language);
  const { kind, sentence } = judgeFailure(failure);
  if (sentence) return sentence;
  const texts = failureTexts[language];
  if ((failure as { code?: unknown } | undefined)?.code === newReleaseCode) return texts.release;
  // The database refuses whoever has signed out in the same words as somebody without the right.
  if (kind === 'rights' && isBackendConfigured() && !openedAuth()?.currentUser) return texts.session;
  return (kind === 'unknown' && fallback) || texts[kind];
}
