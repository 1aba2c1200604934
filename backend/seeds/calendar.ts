/**
 * Calculates seed dates in steps of exactly 24 hours or fractions of it, leaving `now` itself
 * unchanged.
 */
const day = 24 * 60 * 60 * 1000;

export const daysFrom = (now: Date, days: number): Date => new Date(now.getTime() + days * day);

export const hoursFrom = (now: Date, hours: number): Date => new Date(now.getTime() + (hours * day) / 24);

/** The date in UTC, such as "2026-08-03". */
export const dateOf = (time: Date): string => time.toISOString().slice(0, 10);
