import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';

const words: InLanguages<{ readonly missing: string; readonly excess: string }> = {
  'pt-PT': { missing: 'vaga(s) por preencher', excess: 'jogador(es) acima do limite' },
  'en-GB': { missing: 'unfilled slot(s)', excess: 'player(s) over capacity' },
  'es-ES': { missing: 'plaza(s) por cubrir', excess: 'jugador(es) por encima del límite' },
};

/** Why divisions aren't full, such as "1 vaga por preencher". */
export const capacityProblems = (language: AppLanguage, missing: number, excess: number): readonly string[] => [
  ...(missing > 0 ? [inNumber(`${missing} ${words[language].missing}`)] : []),
  ...(excess > 0 ? [inNumber(`${excess} ${words[language].excess}`)] : []),
];
