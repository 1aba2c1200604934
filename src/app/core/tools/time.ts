export const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The present instant, as records keep it. */
export const nowText = (): string => new Date().toISOString();
