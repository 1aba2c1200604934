import { CodedError } from './failure.rules';

/** Long enough for a poor connection, and short enough that the user still waits. */
export const usualPatience = 20_000;

/** Fails with "deadline-exceeded" after the timeout. The call may still arrive later, so a retry must be idempotent. */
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
