export const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The present instant and day (in UTC), as records keep them. */
export const nowText = (): string => new Date().toISOString();
export const todayText = (): string => nowText().slice(0, 10);
