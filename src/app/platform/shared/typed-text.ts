/** The text in the field of an input event. */
export const typedText = ({ target }: Event): string => (target as HTMLInputElement | null)?.value ?? '';
