import { CodedError, judgeFailure, newReleaseCode } from './failure.rules';
import { withPatience } from './patience';

let isReleased = (): Promise<boolean> => Promise.resolve(false);

/** Sets the check for a newer release of the app. */
export const askAboutReleases = (check: typeof isReleased): void => void (isReleased = check);

/** Loads a script on demand. Throws an error with `newReleaseCode` if a new release has removed the script. */
export async function loadNeeded<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await withPatience(load());
  } catch (error) {
    if (judgeFailure(error).kind === 'download' && (await isReleased())) throw new CodedError(newReleaseCode);
    throw error;
  }
}
