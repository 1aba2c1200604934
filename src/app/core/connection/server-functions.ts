import type { Functions } from 'firebase/functions';

import { localBackend, requireBackendApp } from './backend-connection';

let functions: Functions | undefined;

/** This part of the SDK loads with the first call. */
async function callableNamed(name: string) {
  const { connectFunctionsEmulator, getFunctions, httpsCallable } = await import('firebase/functions');
  if (!functions) {
    functions = getFunctions(requireBackendApp(), 'europe-west1');
    if (localBackend) connectFunctionsEmulator(functions, localBackend.host, localBackend.port);
  }
  return httpsCallable<object, unknown>(functions, name);
}

/** Calls a server function by name. Its answer comes from outside: whoever reads it checks it. */
export async function callServerFunction(name: string, payload: object = {}): Promise<unknown> {
  try {
    const call = await callableNamed(name);
    const answer = await call(given(payload));
    return answer.data;
  } catch (error) {
    // Pages show the server's own words, to which the SDK adds the HTTP status.
    if (error instanceof Error) error.message = error.message.replace(/ \[\d{3}\]$/, '');
    throw error;
  }
}

/** The SDK would send a missing field as null. */
const given = (payload: object): object =>
  Object.fromEntries(Object.entries(payload).filter(([, value]) => value !== undefined));

/** One field of a server function's answer, undefined when there is none. */
export const answerField = (answer: unknown, field: string): unknown =>
  typeof answer === 'object' && answer !== null ? (answer as Record<string, unknown>)[field] : undefined;
