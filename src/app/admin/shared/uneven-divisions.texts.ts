import type { AppLanguage } from '../../core/language/app-language';
import { translateDivisionLabel } from '../../core/language/competition-label.rules';
import type { EvenMove, FilledDivision } from '../../domain/season-changes/even-divisions.rules';

const ptPT = {
  name: (number: number): string => `Divisão ${number}`,
  next: (divisions: string): string => `A próxima época começa desigual: ${divisions}.`,
  division: ({ name, players }: FilledDivision): string =>
    `${name} com ${players} ${players === 1 ? 'jogador' : 'jogadores'}`,
  equalNumbers: (count: number): string => `Com ${count} a subir e ${count} a descer, ficam todas iguais.`,
  beforeConfirming: 'Podes igualá-las em “Jogadores & Divisões”, antes de confirmares os plantéis.',
  moves: (moves: string): string => `Para igualar as divisões, move ${moves}.`,
  move: ({ count, from, to }: EvenMove): string =>
    `${count} ${count === 1 ? 'jogador' : 'jogadores'} de ${from} para ${to}`,
};

const enGB: typeof ptPT = {
  name: (number) => `Division ${number}`,
  next: (divisions) => `The next season starts uneven: ${divisions}.`,
  division: ({ name, players }) => `${name} with ${players} ${players === 1 ? 'player' : 'players'}`,
  equalNumbers: (count) => `With ${count} up and ${count} down, all divisions stay equal.`,
  beforeConfirming: 'You can even them out in “Players & Divisions” before you confirm the rosters.',
  moves: (moves) => `To even out the divisions, move ${moves}.`,
  move: ({ count, from, to }) => `${count} ${count === 1 ? 'player' : 'players'} from ${from} to ${to}`,
};

const esES: typeof ptPT = {
  name: (number) => `División ${number}`,
  next: (divisions) => `La próxima temporada empieza desigual: ${divisions}.`,
  division: ({ name, players }) => `${name} con ${players} ${players === 1 ? 'jugador' : 'jugadores'}`,
  equalNumbers: (count) => `Con ${count} que suben y ${count} que bajan, todas quedan iguales.`,
  beforeConfirming: 'Puedes igualarlas en “Jugadores y Divisiones” antes de confirmar las plantillas.',
  moves: (moves) => `Para igualar las divisiones, mueve ${moves}.`,
  move: ({ count, from, to }) => `${count} ${count === 1 ? 'jugador' : 'jugadores'} de ${from} a ${to}`,
};

export const unevenTexts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

const listed = (items: readonly string[], language: AppLanguage): string => new Intl.ListFormat(language).format(items);

/** Names the divisions that start the next season with too many or too few players; "" without any. */
export function unevenSeason(divisions: readonly FilledDivision[], language: AppLanguage): string {
  const { next, division } = unevenTexts[language];
  const named = divisions.map((one) => division({ ...one, name: translateDivisionLabel(one.name, language) }));
  return named.length > 0 ? next(listed(named, language)) : '';
}

/** The moves that make the divisions equal; "" without any. */
export function movesToEven(wanted: readonly EvenMove[], language: AppLanguage): string {
  const { moves, move } = unevenTexts[language];
  const called = (name: string): string => translateDivisionLabel(name, language);
  const named = wanted.map(({ count, from, to }) => move({ count, from: called(from), to: called(to) }));
  return named.length > 0 ? moves(listed(named, language)) : '';
}
