/** The absolute address that `text` names, or undefined when it names none. */
export function parseUrl(text: string | undefined): URL | undefined {
  try {
    return new URL(text ?? '');
  } catch {
    return undefined;
  }
}
