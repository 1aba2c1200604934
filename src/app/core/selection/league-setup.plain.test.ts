import { keepEnteredPlayersOf, noteStoring, setupStateOf } from './league-setup';

const now = Date.parse('2026-05-04T12:00:00.000Z');
const league = { id: 'nova', setupStatus: 'season_draft', setupUpdatedAt: '2026-05-04T11:59:30.000Z' } as const;

it('knows when the device that stores a new league has stopped', () => {
  expect(setupStateOf({ ...league, setupStatus: 'divisions_ready' }, now)).toBe('done');
  expect(setupStateOf(league, now)).toBe('storing');
  expect(setupStateOf(league, now + 30_000)).toBe('unfinished');
  expect(setupStateOf({ ...league, setupUpdatedAt: undefined }, now)).toBe('unfinished');

  keepEnteredPlayersOf('nova', 'Rui;;;;1');
  const end = noteStoring('nova');
  expect(setupStateOf(league, now + 30_000)).toBe('storing');
  end();
  expect(setupStateOf(league, now)).toBe('unfinished');
});
