import { CodedError } from './failure.rules';

/** Longer than a poor connection needs, and short enough that somebody still looks at the page. */
export const usualPatience = 20_000;

/**
 * Fails with "deadline-exceeded" when `work` has not ended in time: a backend that takes a call and never answers
 * would leave people waiting for ever. The call itself may still arrive, so whatever is tried again must be able to
 * happen twice.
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
