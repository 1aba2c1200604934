import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { translateDivisionLabel } from '../../core/language/competition-label.rules';
import { inNumber } from '../../core/language/plural.rules';
import { unevenDivisions, type EvenMove, type FilledDivision } from '../../domain/season-changes/even-divisions.rules';

const ptPT = {
  name: (number: number): string => `Divisão ${number}`,
  next: (divisions: string): string => `A próxima época começa desigual: ${divisions}.`,
  afterNext: (divisions: string): string => `A época a seguir à próxima começa desigual: ${divisions}.`,
  division: ({ name, players }: FilledDivision): string =>
    `${name} ${players === 0 ? 'sem' : `com ${players}`} ${players === 1 ? 'jogador' : 'jogadores'}`,
  leaving: (players: string): string => `Jogadores desativados que saem das divisões: ${players}.`,
  displaced: (players: string): string =>
    `Com o número de lugares da nova época, não ficam na divisão que a tabela indica: ${players}.`,
  equalNumbers: (count: number): string => `Com ${count} a subir e ${count} a descer, ficam todas iguais.`,
  beforeConfirming: 'Podes igualá-las em “Jogadores & Divisões”, antes de confirmares os plantéis.',
  tooMany: (count: number): string =>
    inNumber(`Há ${count} jogador(es) a mais para os lugares: muda o tamanho da liga ou escolhe suplentes.`),
  tooFew: (count: number): string =>
    inNumber(`Há ${count} jogador(es) a menos para os lugares: muda o tamanho da liga ou adiciona jogadores.`),
  moves: (moves: string): string => `Para igualar as divisões, move ${moves}.`,
  move: ({ count, from, to }: EvenMove): string =>
    `${count} ${count === 1 ? 'jogador' : 'jogadores'} de ${from} para ${to}`,
};

const enGB: typeof ptPT = {
  name: (number) => `Division ${number}`,
  next: (divisions) => `The next season starts uneven: ${divisions}.`,
  afterNext: (divisions) => `The season after the next one starts uneven: ${divisions}.`,
  division: ({ name, players }) => `${name} with ${players || 'no'} ${players === 1 ? 'player' : 'players'}`,
  leaving: (players) => `Disabled players who leave the divisions: ${players}.`,
  displaced: (players) =>
    `With the places of the next season, these players don’t get the division that the table shows: ${players}.`,
  equalNumbers: (count) => `With ${count} up and ${count} down, all divisions stay equal.`,
  beforeConfirming: 'You can even them out in “Players & Divisions” before you confirm the rosters.',
  tooMany: (count) =>
    inNumber(`${count} player(s) too many for the places: change the size of the league or choose substitutes.`),
  tooFew: (count) =>
    inNumber(`${count} player(s) too few for the places: change the size of the league or add players.`),
  moves: (moves) => `To even out the divisions, move ${moves}.`,
  move: ({ count, from, to }) => `${count} ${count === 1 ? 'player' : 'players'} from ${from} to ${to}`,
};

const esES: typeof ptPT = {
  name: (number) => `División ${number}`,
  next: (divisions) => `La próxima temporada empieza desigual: ${divisions}.`,
  afterNext: (divisions) => `La temporada posterior a la próxima empieza desigual: ${divisions}.`,
  division: ({ name, players }) =>
    `${name} ${players === 0 ? 'sin' : `con ${players}`} ${players === 1 ? 'jugador' : 'jugadores'}`,
  leaving: (players) => `Jugadores desactivados que salen de las divisiones: ${players}.`,
  displaced: (players) =>
    `Con las plazas de la nueva temporada, no quedan en la división que indica la tabla: ${players}.`,
  equalNumbers: (count) => inNumber(`Con ${count} ascenso(s) y ${count} descenso(s), todas quedan iguales.`),
  beforeConfirming: 'Puedes igualarlas en “Jugadores y Divisiones” antes de confirmar las plantillas.',
  tooMany: (count) =>
    inNumber(`Hay ${count} jugador(es) de más para las plazas: cambia el tamaño de la liga o elige suplentes.`),
  tooFew: (count) =>
    inNumber(`Hay ${count} jugador(es) de menos para las plazas: cambia el tamaño de la liga o añade jugadores.`),
  moves: (moves) => `Para igualar las divisiones, mueve ${moves}.`,
  move: ({ count, from, to }) => `${count} ${count === 1 ? 'jugador' : 'jugadores'} de ${from} a ${to}`,
};

export const unevenTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

const listed = (items: readonly string[], language: AppLanguage): string => new Intl.ListFormat(language).format(items);

/** Names the divisions that start a season with too many or too few players; "" without any. */
export function unevenSeason(
  divisions: readonly FilledDivision[],
  language: AppLanguage,
  season: 'next' | 'afterNext' = 'next',
): string {
  const { [season]: sentence, division } = unevenTexts[language];
  const named = unevenDivisions(divisions).map((one) =>
    division({ ...one, name: translateDivisionLabel(one.name, language) }),
  );
  return named.length > 0 ? sentence(listed(named, language)) : '';
}

/** The same for the season that follows the running one, with the way to even out its divisions. */
export function unevenNextSeason(divisions: readonly FilledDivision[], language: AppLanguage): string {
  const sentence = unevenSeason(divisions, language);
  const { beforeConfirming, tooMany, tooFew } = unevenTexts[language];
  const excess = divisions.reduce((sum, { players, places }) => sum + players - places, 0);
  const advice = excess > 0 ? tooMany(excess) : excess < 0 ? tooFew(-excess) : beforeConfirming;
  return sentence && `${sentence} ${advice}`;
}

/** Names the players who leave the divisions, or get another one than the tables say; "" without any. */
export const namedPlayers = (names: readonly string[], language: AppLanguage, what: 'leaving' | 'displaced'): string =>
  names.length > 0 ? unevenTexts[language][what](listed(names, language)) : '';

/** The moves that make the divisions equal; "" without any. */
export function movesToEven(wanted: readonly EvenMove[], language: AppLanguage): string {
  const { moves, move } = unevenTexts[language];
  const called = (name: string): string => translateDivisionLabel(name, language);
  const named = wanted.map(({ count, from, to }) => move({ count, from: called(from), to: called(to) }));
  return named.length > 0 ? moves(listed(named, language)) : '';
}
