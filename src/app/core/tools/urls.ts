/** Parses an absolute URL. Returns undefined if `text` is not one. */
export function parseUrl(text: string | undefined): URL | undefined {
  try {
    return new URL(text ?? '');
  } catch {
    return undefined;
  }
}
