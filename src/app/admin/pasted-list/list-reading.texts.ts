import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  ignored: (parts: string): string => `Não contam como jogadores: ${parts}`,
  question: (names: string, lines: number): string =>
    `Quem é “${names}”?${lines > 1 ? ` A resposta vale para ${lines} linhas.` : ''}`,
  twoPlayers: '2 jogadores',
  only: (name: string): string => `Só ${name}`,
  count: 'Contar como jogador',
  answerFirst: 'Diz primeiro como se leem os nomes da lista.',
};
const enGB: typeof ptPT = {
  ignored: (parts) => `Not read as players: ${parts}`,
  question: (names, lines) => `Who is “${names}”?${lines > 1 ? ` The answer applies to ${lines} lines.` : ''}`,
  twoPlayers: '2 players',
  only: (name) => `Only ${name}`,
  count: 'Count as a player',
  answerFirst: 'Say first how to read the names in the list.',
};
const esES: typeof ptPT = {
  ignored: (parts) => `No cuentan como jugadores: ${parts}`,
  question: (names, lines) => `¿Quién es “${names}”?${lines > 1 ? ` La respuesta vale para ${lines} líneas.` : ''}`,
  twoPlayers: '2 jugadores',
  only: (name) => `Solo ${name}`,
  count: 'Contar como jugador',
  answerFirst: 'Di primero cómo se leen los nombres de la lista.',
};
export const listReadingTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
