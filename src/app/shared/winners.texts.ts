import type { Match } from '../core/data/matches/match.record';
import type { AppLanguage, InLanguages } from '../core/language/app-language';
import { winnersOf } from '../domain/matches/match-words.rules';

export const winnersTexts: InLanguages<string> = {
  'pt-PT': 'Vencedores',
  'en-GB': 'Winners',
  'es-ES': 'Ganadores',
};

/** "Vencedores: Ana / Rui"; empty without a winner. `players` are all four: "Ana / Rui vs Eva / Gil". */
export function winnersLine(language: AppLanguage, players: string, score: Match['score']): string {
  const names = winnersOf(players, score);
  return names && `${winnersTexts[language]}: ${names}`;
}
