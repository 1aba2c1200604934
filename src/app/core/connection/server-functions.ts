import type { Functions } from 'firebase/functions';

import { preferredLanguage } from '../language/preferred-language';
import { localBackend } from './backend-connection';
import { loadAccounts } from './load-accounts';
import { loadNeeded } from './needed-part';
import { caughtUp } from './caught-up';
import { CodedError } from './failure.rules';
import { onceReadable, onceWritable } from './late-rows';
import { usualPatience, withPatience } from './patience';
import { reasonOf } from './refusal';

let functions: Functions | undefined;

/** These parts of the SDK load with the first call. */
async function callableNamed(name: string) {
  const [{ requireAuth, requireBackendApp }, { connectFunctionsEmulator, getFunctions, httpsCallable }] =
    await Promise.all([loadAccounts(), loadNeeded(() => import('firebase/functions'))]);
  // Until the sign-in of the last run is restored, the SDK would call in nobody's name.
  await requireAuth().authStateReady();
  if (!functions) {
    functions = getFunctions(requireBackendApp(), 'europe-west1');
    if (localBackend) connectFunctionsEmulator(functions, localBackend.host, localBackend.port);
  }
  return httpsCallable<object, unknown>(functions, name);
}

/** For functions that go through everything a club or a league holds. */
export const longPatience = 70_000;

type OwnFunctions = Readonly<Record<string, (payload: object) => Promise<{ readonly data: unknown }>>>;
let own: OwnFunctions = {};
/** These answer on this device: without a backend there is no server to call. */
export const answerCallsWith = (functions: OwnFunctions): void => void (own = functions);

/**
 * Calls a server function by name. Its answer comes from outside: whoever reads it checks it. What it refuses is
 * said by `failureText`.
 */
export async function callServerFunction(
  name: string,
  payload: object = {},
  patience = usualPatience,
): Promise<unknown> {
  const ask = async () => {
    const call = own[name] ?? (await callableNamed(name));
    return call(given(payload)).catch((error) => Promise.reject(asSaidByServer(error)));
  };
  // Answers get lost on lines that are fine otherwise. Whoever asks again gets the same one: see the functions' own tests.
  const askAgain = (error: unknown) =>
    error instanceof UnheardError && navigator.onLine ? ask() : Promise.reject(error);
  const asked = name + JSON.stringify(payload);
  const answer = () => ask().catch(askAgain);
  try {
    return (
      await withPatience(isQuestion(name) ? onceReadable(asked, answer) : onceWritable([asked], answer), patience)
    ).data;
  } catch (error) {
    throw await inReadersWords(error);
  } finally {
    if (!isQuestion(name)) await caughtUp();
  }
}

/** Nobody waits for a change of their own then. */
const isQuestion = (name: string): boolean => /^(platform)?(get|list|lookUp|preview|read)/i.test(name);

/** Nobody has answered. */
class UnheardError extends CodedError {
  constructor() {
    super('functions/unavailable');
  }
}

/** The SDK adds the HTTP status to each message, and calls a server that it never reached "internal". */
function asSaidByServer(error: unknown): unknown {
  if (!(error instanceof Error)) return error;
  const status = / \[(\d+)\]$/.exec(error.message)?.[1];
  if (status === '0') return new UnheardError();
  error.message = error.message.replace(/ \[\d+\]$/, '');
  return error;
}

/** A refusal names its reason beside its Portuguese words, which stay where no others are known or could be loaded. */
async function inReadersWords(error: unknown): Promise<unknown> {
  const reason = reasonOf(error);
  if (error instanceof Error && reason) {
    const value = answerField(answerField(error, 'details'), 'value');
    error.message = (await wordsOfRefusal(reason, String(value ?? ''))) ?? error.message;
  }
  return error;
}

export async function wordsOfRefusal(reason: string, value = ''): Promise<string | undefined> {
  const language = preferredLanguage();
  if (language === 'pt-PT') return undefined;
  const texts = await import('./refusals.texts').catch(() => undefined);
  return texts?.refusalWords(reason, value, language);
}

/** The SDK would send a missing field as null. */
const given = (payload: object): object =>
  Object.fromEntries(Object.entries(payload).filter(([, value]) => value !== undefined));

/** One field of a server function's answer, undefined when there is none. */
export const answerField = (answer: unknown, field: string): unknown =>
  typeof answer === 'object' && answer !== null ? (answer as Record<string, unknown>)[field] : undefined;
