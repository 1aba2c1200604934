import type { InLanguages } from '../../core/language/app-language';

/** The format of a pasted list of players. Stays visible, unlike the example in the empty field. */
export const listFormat: InLanguages<string> = {
  'pt-PT':
    'Uma linha por jogador: nome; nickname; email; estado; divisão. O estado é “na liga”, “suplente” ou “fora da liga”. Também podes escrever “Divisão 1” numa linha por cima dos jogadores dessa divisão.',
  'en-GB':
    'One line per player: name; nickname; email; status; division. The status is “in the league”, “substitute” or “outside”. You can also write “Division 1” on a line above the players of that division.',
  'es-ES':
    'Una línea por jugador: nombre; apodo; email; estado; división. El estado es “en la liga”, “suplente” o “fuera de la liga”. También puedes escribir “División 1” en una línea encima de los jugadores de esa división.',
};
