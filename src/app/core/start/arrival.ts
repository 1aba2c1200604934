let arriving: string | undefined;

/**
 * Leads whom the sign-in page lets in to their first page. Their profile, clubs and leagues have only just been read:
 * its guards don't ask for them a second time.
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
