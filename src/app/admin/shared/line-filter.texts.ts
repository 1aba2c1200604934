import type { InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';

/** The lines of a preview: all, those without and with errors, and those with warnings. */
export type LinesShown = 'all' | 'valid' | 'error' | 'warning';

type LineFilterTexts = Readonly<Record<LinesShown, (count: number) => string>> & { readonly correct: string };

export const lineFilterTexts: InLanguages<LineFilterTexts> = {
  'pt-PT': {
    all: (count) => inNumber(`${count} linha(s)`),
    valid: (count) => inNumber(`${count} válida(s)`),
    error: (count) => `${count} com erro`,
    warning: (count) => `${count} com aviso`,
    correct: 'Corrigir na lista',
  },
  'en-GB': {
    all: (count) => inNumber(`${count} line(s)`),
    valid: (count) => `${count} valid`,
    error: (count) => `${count} with error`,
    warning: (count) => `${count} with warning`,
    correct: 'Correct in the list',
  },
  'es-ES': {
    all: (count) => inNumber(`${count} línea(s)`),
    valid: (count) => inNumber(`${count} válida(s)`),
    error: (count) => `${count} con error`,
    warning: (count) => `${count} con aviso`,
    correct: 'Corregir en la lista',
  },
};
