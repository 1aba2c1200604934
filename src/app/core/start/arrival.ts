let arriving: string | undefined;

/**
 * Opens the first page after a sign-in. The sign-in page has just read the profile, clubs and leagues, so the guards do
 * not read them again.
 */
export async function arriveAs<T>(userId: string, navigate: () => Promise<T>): Promise<T> {
  arriving = userId;
  try {
    return await navigate();
  } finally {
    arriving = undefined;
  }
}

export const isArriving = (userId: string): boolean => arriving === userId;
