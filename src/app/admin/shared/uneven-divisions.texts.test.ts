import { movesToEven, unevenNextSeason, unevenSeason } from './uneven-divisions.texts';

it('translates the names of divisions, but not those that a club has chosen', () => {
  const [first, second] = ['Divisão 1', 'Ouro'].map((name) => ({ name, players: 9, places: 8 }));
  expect(unevenSeason([first!, second!], 'en-GB')).toBe(
    'The next season starts uneven: Division 1 with 9 players and Ouro with 9 players.',
  );
  expect(movesToEven([{ count: 1, from: 'Ouro', to: 'Divisão 1' }], 'es-ES')).toBe(
    'Para igualar las divisiones, mueve 1 jugador de Ouro a División 1.',
  );
});

it.each([
  [16, 'Há 8 jogadores a mais para os lugares'],
  [8, 'Podes igualá-las'],
  [7, 'Há 1 jogador a menos para os lugares'],
])('gives only advice that evens out the divisions, with %s players in the last one', (players, advice) => {
  const divisions = [9, 7, players].map((count, index) => ({
    name: `Divisão ${index + 1}`,
    players: count,
    places: 8,
  }));
  expect(unevenNextSeason(divisions, 'pt-PT')).toContain(advice);
});
