/** Returns a random id. Needs a fallback, because `randomUUID` exists only over HTTPS. */
export const uniqueId = (): string =>
  typeof crypto.randomUUID === 'function'
    ? crypto.randomUUID()
    : `${Date.now()}-${Math.random().toString(36).slice(2)}`;
