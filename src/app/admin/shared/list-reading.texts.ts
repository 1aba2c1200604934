import type { InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';

const ptPT = {
  ignored: (parts: string): string => `Não contam como jogadores: ${parts}`,
  question: (names: string, lines: number): string =>
    `Quem é “${names}”?${lines > 1 ? ` A resposta vale para ${lines} linhas.` : ''}`,
  players: (count: number): string => inNumber(`${count} jogador(es)`),
  only: (name: string): string => `Só ${name}`,
  nickname: (name: string, nickname: string): string => `${name}, com o nickname ${nickname}`,
  count: 'Contar como jogadores',
  answerFirst: 'Diz primeiro como se leem os nomes da lista.',
};
const enGB: typeof ptPT = {
  ignored: (parts) => `Not read as players: ${parts}`,
  question: (names, lines) => `Who is “${names}”?${lines > 1 ? ` The answer applies to ${lines} lines.` : ''}`,
  players: (count) => inNumber(`${count} player(s)`),
  only: (name) => `Only ${name}`,
  nickname: (name, nickname) => `${name}, with the nickname ${nickname}`,
  count: 'Count as players',
  answerFirst: 'Say first how to read the names in the list.',
};
const esES: typeof ptPT = {
  ignored: (parts) => `No cuentan como jugadores: ${parts}`,
  question: (names, lines) => `¿Quién es “${names}”?${lines > 1 ? ` La respuesta vale para ${lines} líneas.` : ''}`,
  players: (count) => inNumber(`${count} jugador(es)`),
  only: (name) => `Solo ${name}`,
  nickname: (name, nickname) => `${name}, con el apodo ${nickname}`,
  count: 'Contar como jugadores',
  answerFirst: 'Di primero cómo se leen los nombres de la lista.',
};
export const listReadingTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
