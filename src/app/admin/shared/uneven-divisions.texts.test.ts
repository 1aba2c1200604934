import { movesToEven, unevenSeason } from './uneven-divisions.texts';

it('translates the names of divisions, but not those that a club has chosen', () => {
  const [first, second] = ['Divisão 1', 'Ouro'].map((name) => ({ name, players: 9, places: 8 }));
  expect(unevenSeason([first!, second!], 'en-GB')).toBe(
    'The next season starts uneven: Division 1 with 9 players and Ouro with 9 players.',
  );
  expect(movesToEven([{ count: 1, from: 'Ouro', to: 'Divisão 1' }], 'es-ES')).toBe(
    'Para igualar las divisiones, mueve 1 jugador de Ouro a División 1.',
  );
});
