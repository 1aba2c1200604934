const typeMark = '$type';

/** Like `JSON.stringify`, but also stores a `Set`, a `Map` and a `Date`. */
export const toStoredText = (value: unknown): string =>
  JSON.stringify(value, function (this: Readonly<Record<string, unknown>>, name, plain: unknown) {
    // `plain` is already a text if the item is a date.
    const item = this[name];
    if (item instanceof Set) return { [typeMark]: 'Set', content: [...item] };
    if (item instanceof Map) return { [typeMark]: 'Map', content: [...item] };
    return item instanceof Date ? { [typeMark]: 'Date', content: item.getTime() } : plain;
  });

/** Reads what `toStoredText` has written, and ordinary JSON. Throws if the text is broken. */
export const fromStoredText = (text: string): unknown =>
  JSON.parse(text, (_name, item) => {
    switch (item?.[typeMark]) {
      case 'Set':
        return new Set(item.content);
      case 'Map':
        return new Map(item.content);
      case 'Date':
        return new Date(item.content);
      default:
        return item;
    }
  });
