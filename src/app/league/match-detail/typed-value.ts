/**
 * Reads the text of an event's input or textarea, and gives an empty string for other targets.
 */
export function typedValue({ target }: Event): string {
  return target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target.value : '';
}
