import type { Functions } from 'firebase/functions';

import type { ServerFunctions } from '../../../../backend/functions/callables';
import { preferredLanguage } from '../language/preferred-language';
import { localBackend } from './backend-connection';
import { loadAccounts } from './load-accounts';
import { loadNeeded } from './needed-part';
import { afterFunction, caughtUp } from './caught-up';
import { CodedError } from './failure.rules';
import { onceReadable, onceWritable } from './late-rows';
import { usualPatience, withPatience } from './patience';
import { reasonOf } from './refusal';
import { pausesOf, retriedAfter } from './retries';

let functions: Functions | undefined;

async function callableNamed(name: string) {
  const [{ requireAuth, requireBackendApp }, { connectFunctionsEmulator, getFunctions, httpsCallable }] =
    await Promise.all([loadAccounts(), loadNeeded(() => import('firebase/functions'))]);
  // Before the SDK has restored the sign-in of the last run, it would call without a user.
  await requireAuth().authStateReady();
  if (!functions) {
    functions = getFunctions(requireBackendApp(), 'europe-west1');
    if (localBackend) connectFunctionsEmulator(functions, localBackend.host, localBackend.ports.functions);
  }
  return httpsCallable<object, unknown>(functions, name);
}

/** The timeout for functions that process all data of a club or a league. */
export const longPatience = 70_000;

export type ServerFunctionName = keyof ServerFunctions;
/** What a server function takes. */
export type SentTo<Name extends ServerFunctionName> = ServerFunctions[Name]['sent'] & object;
/** What a server function answers. */
export type AnswerOf<Name extends ServerFunctionName> = ServerFunctions[Name]['answer'];
type CallArguments<Name extends ServerFunctionName> = [SentTo<Name>] extends [never]
  ? readonly [payload?: undefined, patience?: number]
  : readonly [payload: SentTo<Name>, patience?: number];

type LocalFunction = (payload: object) => Promise<{ readonly data: unknown }>;
type LocalFunctions = Readonly<Partial<Record<ServerFunctionName, LocalFunction>>>;
let localFunctions: LocalFunctions = {};
/** Sets functions that run in the browser instead of on the server. Demo mode needs them. */
export const answerCallsWith = (functions: LocalFunctions): void => void (localFunctions = functions);

/**
 * Calls a server function by its name. The types are those of the server's code, but the answer is not validated: a
 * server of another release may answer differently. Show errors with `failureText`.
 */
export async function callServerFunction<Name extends ServerFunctionName>(
  name: Name,
  ...given: CallArguments<Name>
): Promise<AnswerOf<Name>> {
  const [payload = {}, patience = usualPatience]: readonly [payload?: object, patience?: number] = given;
  const ask = async () => {
    const call = localFunctions[name] ?? (await callableNamed(name));
    return call(withoutUndefined(payload)).catch((error) => Promise.reject(withServerMessage(error)));
  };
  const asked = name + JSON.stringify(payload);
  // The functions are idempotent, so a retry is safe.
  const answer = () =>
    retriedAfter(pausesOf.lostResponse, ask, (error) => {
      if (!(error instanceof NoResponseError && navigator.onLine)) throw error;
    });
  try {
    const { data } = await withPatience(
      isRead(name) ? onceReadable(asked, answer) : onceWritable([asked], answer),
      patience,
    );
    if (!isRead(name)) await caughtUp(undefined, afterFunction);
    return data as AnswerOf<Name>;
  } catch (error) {
    // The function may have stored something before it failed.
    if (!isRead(name)) await caughtUp();
    throw await translated(error);
  }
}

const isRead = (name: string): boolean => /^(platform)?(get|list|lookUp|preview|read)/i.test(name);

class NoResponseError extends CodedError {
  constructor() {
    super('functions/unavailable');
  }
}

/** The SDK appends the HTTP status to each message, and reports an unreachable server as "internal". */
function withServerMessage(error: unknown): unknown {
  if (!(error instanceof Error)) return error;
  const status = / \[(\d+)\]$/.exec(error.message)?.[1];
  if (status === '0') return new NoResponseError();
  error.message = error.message.replace(/ \[\d+\]$/, '');
  return error;
}

/** Translates a refusal by its reason. Without a translation, the Portuguese message stays. */
async function translated(error: unknown): Promise<unknown> {
  const reason = reasonOf(error);
  if (error instanceof Error && reason) {
    const { details } = error as { readonly details?: { readonly value?: unknown } | null };
    const value = answerField(details, 'value');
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

/** Removes undefined fields, because the SDK would send them as null. */
const withoutUndefined = (payload: object): object =>
  Object.fromEntries(Object.entries(payload).filter(([, value]) => value !== undefined));

/** A field of an answer. `undefined` if the answer is not an object. */
export const answerField = <Answer, Field extends keyof NonNullable<Answer>>(
  answer: Answer,
  field: Field,
): NonNullable<Answer>[Field] | undefined =>
  typeof answer === 'object' && answer !== null ? (answer as NonNullable<Answer>)[field] : undefined;
