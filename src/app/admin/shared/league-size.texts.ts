import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { inNumber } from '../../core/language/plural.rules';
import type { LeagueFormat, LeagueSize, SizeAdvice } from '../../domain/season-changes/league-size.rules';

const ptPT = {
  size: ({ divisionsCount: count, playersPerDivision }: LeagueSize): string =>
    `${count === 1 ? '1 divisão' : `${count} divisões`} de ${playersPerDivision}`,
  rule: 'Cada divisão joga com 4, 8, 12… jogadores.',
  nobody: 'Ainda não há jogadores nas divisões.',
  fitting: (players: number, size: string): string => `Os ${players} jogadores inscritos cabem em ${size}.`,
  missing: (players: number, missing: number, size: string): string =>
    `Com ${players} ${players === 1 ? 'jogador' : 'jogadores'}, ${missing === 1 ? 'falta 1' : `faltam ${missing}`} para ${size}.`,
  smaller: (size: string, waiting: number): string =>
    `Também podes jogar com ${size} e ${waiting === 1 ? '1 suplente' : `${waiting} suplentes`}.`,
  use: (size: string): string => `Usar ${size}`,
  keep: (size: string): string => `Manter ${size}`,
  rounds: (count: number): string => inNumber(`, com ${count} jornada(s)`),
  plannedRounds: (count: number): string => inNumber(`Cada divisão joga ${count} jornada(s).`),
  toSubstitutes: (count: number): string =>
    `Passar ${count === 1 ? '1 jogador a suplente' : `${count} jogadores a suplentes`}`,
  tooManyTitle: (names: string): string => `Passar a suplente: ${names}?`,
  makeSubstitute: 'Passar a suplente',
  moving: (count: number): string => inNumber(`${count} jogador(es) muda(m) de divisão:`),
  leaving: (count: number): string => inNumber(`${count} jogador(es) passa(m) a suplente(s):`),
  andOthers: (names: string, others: number): string => `${names} e mais ${others}`,
  resize: 'Mudar o tamanho da liga',
  showWaiting: 'Ver quem está sem divisão',
  addPlayers: 'Adicionar jogador',
};

const enGB: typeof ptPT = {
  size: ({ divisionsCount: count, playersPerDivision }) =>
    `${count === 1 ? '1 division' : `${count} divisions`} of ${playersPerDivision}`,
  rule: 'Each division plays with 4, 8, 12… players.',
  nobody: 'There are no players in the divisions yet.',
  fitting: (players, size) => `The ${players} players fit into ${size}.`,
  missing: (players, missing, size) =>
    `With ${players} ${players === 1 ? 'player' : 'players'}, ${missing} more ${missing === 1 ? 'makes' : 'make'} ${size}.`,
  smaller: (size, waiting) =>
    `You can also play with ${size} and ${waiting === 1 ? '1 substitute' : `${waiting} substitutes`}.`,
  use: (size) => `Use ${size}`,
  keep: (size) => `Keep ${size}`,
  rounds: (count) => inNumber(`, with ${count} round(s)`),
  plannedRounds: (count) => inNumber(`Each division plays ${count} round(s).`),
  toSubstitutes: (count) => `Make ${count === 1 ? '1 player a substitute' : `${count} players substitutes`}`,
  tooManyTitle: (names) => `Make substitutes: ${names}?`,
  makeSubstitute: 'Make substitute',
  moving: (count) => inNumber(`${count} player(s) will change division:`),
  leaving: (count) => inNumber(`${count} player(s) will join the substitutes:`),
  andOthers: (names, others) => `${names} and ${others} more`,
  resize: 'Change the size of the league',
  showWaiting: 'Show players without a division',
  addPlayers: 'Add player',
};

const esES: typeof ptPT = {
  size: ({ divisionsCount: count, playersPerDivision }) =>
    `${count === 1 ? '1 división' : `${count} divisiones`} de ${playersPerDivision}`,
  rule: 'Cada división juega con 4, 8, 12… jugadores.',
  nobody: 'Todavía no hay jugadores en las divisiones.',
  fitting: (players, size) => `Los ${players} jugadores inscritos caben en ${size}.`,
  missing: (players, missing, size) =>
    `Con ${players} ${players === 1 ? 'jugador' : 'jugadores'}, ${missing === 1 ? 'falta 1' : `faltan ${missing}`} para ${size}.`,
  smaller: (size, waiting) =>
    `También puedes jugar con ${size} y ${waiting === 1 ? '1 suplente' : `${waiting} suplentes`}.`,
  use: (size) => `Usar ${size}`,
  keep: (size) => `Mantener ${size}`,
  rounds: (count) => inNumber(`, con ${count} jornada(s)`),
  plannedRounds: (count) => inNumber(`Cada división juega ${count} jornada(s).`),
  toSubstitutes: (count) => `Pasar ${count === 1 ? '1 jugador a suplente' : `${count} jugadores a suplentes`}`,
  tooManyTitle: (names) => `¿Pasar a suplente: ${names}?`,
  makeSubstitute: 'Pasar a suplente',
  moving: (count) => inNumber(`${count} jugador(es) cambia(n) de división:`),
  leaving: (count) => inNumber(`${count} jugador(es) pasa(n) a suplente(s):`),
  andOthers: (names, others) => `${names} y ${others} más`,
  resize: 'Cambiar el tamaño de la liga',
  showWaiting: 'Ver quién está sin división',
  addPlayers: 'Añadir jugador',
};

export const leagueSizeTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

type Named = readonly { readonly displayName: string }[];

/** Names at most six players, and counts the others. */
export function namesOf(players: Named, language: AppLanguage): string {
  const names = players.slice(0, 6).map(({ displayName }) => displayName);
  const others = players.length - names.length;
  return others > 0
    ? leagueSizeTexts[language].andOthers(names.join(', '), others)
    : new Intl.ListFormat(language).format(names);
}

/** Says which players change their division, or become substitutes. "" if there are none. */
export const playersWho = (change: 'moving' | 'leaving', players: Named, language: AppLanguage): string =>
  players.length > 0 ? `${leagueSizeTexts[language][change](players.length)} ${namesOf(players, language)}.` : '';

/** The button for another size. It says the number of rounds if that changes, too. */
export function wayToSize(size: LeagueFormat, present: LeagueFormat, language: AppLanguage): string {
  const words = leagueSizeTexts[language];
  const { roundsPerSeason: rounds } = size;
  return words.use(words.size(size)) + (rounds === present.roundsPerSeason ? '' : words.rounds(rounds));
}

/** Why the league can't start yet, and which size would fit. */
export function leagueSizeAdvice({ players, missing, full, smaller }: SizeAdvice, language: AppLanguage): string {
  const words = leagueSizeTexts[language];
  if (players === 0) return `${words.nobody} ${words.rule}`;
  const size = words.size(full);
  return [
    words.rule,
    missing > 0 ? words.missing(players, missing, size) : words.fitting(players, size),
    smaller ? words.smaller(words.size(smaller.size), smaller.waiting) : '',
  ]
    .join(' ')
    .trim();
}
