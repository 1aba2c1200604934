/** Random UUIDs exist only where the page came over a safe connection. */
export const uniqueId = (): string =>
  typeof crypto.randomUUID === 'function'
    ? crypto.randomUUID()
    : `${Date.now()}-${Math.random().toString(36).slice(2)}`;
