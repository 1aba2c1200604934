import { CodedError } from './failure.rules';

/** The default timeout: long enough for a poor connection, and short enough that the user still waits. */
export const usualPatience = 20_000;
/** The timeout for reads before a write. Nothing is stored yet, so the user need not wait longer to be sure. */
export const patienceBeforeWrite = 10_000;

/**
 * Fails with "deadline-exceeded" after the timeout. The server may still receive the request later, so a retry must be
 * idempotent.
 */
export async function withPatience<T>(work: Promise<T>, milliseconds = usualPatience): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new CodedError('deadline-exceeded')), milliseconds);
  });
  try {
    return await Promise.race([work, end]);
  } finally {
    clearTimeout(timer);
  }
}

export const beforeWrite = <T>(read: Promise<T>): Promise<T> => withPatience(read, patienceBeforeWrite);
