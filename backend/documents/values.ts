/** An instant as documents keep it, finer than a `Date`. */
export class Timestamp {
  constructor(
    readonly seconds: number,
    readonly nanos: number,
  ) {}

  static at(date: Date): Timestamp {
    const milliseconds = date.getTime();
    const seconds = Math.floor(milliseconds / 1000);
    return new Timestamp(seconds, (milliseconds - seconds * 1000) * 1_000_000);
  }

  toDate(): Date {
    return new Date(this.seconds * 1000 + Math.floor(this.nanos / 1_000_000));
  }
}

export type FieldValue = null | boolean | number | string | Timestamp | readonly FieldValue[] | Fields;
export interface Fields {
  readonly [name: string]: FieldValue;
}

export const isFields = (value: FieldValue | undefined): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Timestamp);

export const text = (value: FieldValue | undefined): string => (typeof value === 'string' ? value : '');

export const texts = (value: FieldValue | undefined): string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : [];

/** Nested maps are merged key by key; lists and empty maps replace what is stored. */
export function mergeFields(stored: Fields, changes: Fields): Fields {
  const merged: Record<string, FieldValue> = { ...stored };
  for (const [name, value] of Object.entries(changes)) {
    const before = merged[name];
    merged[name] =
      isFields(value) && Object.keys(value).length > 0 && isFields(before) ? mergeFields(before, value) : value;
  }
  return merged;
}
