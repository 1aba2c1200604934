/** What stands in the field whose input event this is. */
export const typedText = ({ target }: Event): string => (target as HTMLInputElement | null)?.value ?? '';
