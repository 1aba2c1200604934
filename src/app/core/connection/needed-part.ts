import { CodedError, judgeFailure, newReleaseCode } from './failure.rules';

let isReleased = (): Promise<boolean> => Promise.resolve(false);

/** Whoever knows says whether there is a newer app than this one. */
export const askAboutReleases = (look: typeof isReleased): void => void (isReleased = look);

/** Loads what stores things. Where a release has taken it away, people hear that, and not that their line is bad. */
export async function loadNeeded<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load();
  } catch (error) {
    if (judgeFailure(error).kind === 'download' && (await isReleased())) throw new CodedError(newReleaseCode);
    throw error;
  }
}
