export const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The current time, as it is stored in records. */
export const nowText = (): string => new Date().toISOString();
