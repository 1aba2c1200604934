export const typedText = ({ target }: Event): string => (target as HTMLInputElement | null)?.value ?? '';
