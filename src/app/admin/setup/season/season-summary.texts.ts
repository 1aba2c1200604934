import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  title: 'Subidas e descidas da última época',
  division: (number: number): string => `Divisão ${number}`,
  promoted: 'Sobem',
  relegated: 'Descem',
  nobody: 'Ninguém mudou de divisão.',
};

const enGB: typeof ptPT = {
  title: 'Promotions and relegations last season',
  division: (number) => `Division ${number}`,
  promoted: 'Promoted',
  relegated: 'Relegated',
  nobody: 'No players changed division.',
};

const esES: typeof ptPT = {
  title: 'Ascensos y descensos de la última temporada',
  division: (number) => `División ${number}`,
  promoted: 'Ascienden',
  relegated: 'Descienden',
  nobody: 'Nadie cambió de división.',
};

export const seasonSummaryTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
