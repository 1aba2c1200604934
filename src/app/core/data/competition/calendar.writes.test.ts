import { FakeDocuments } from '../../../../testing/fake-documents';
import type { DocumentTransaction } from '../document';
import { aLeague } from '../leagues/league.fixture';
import { aMatch } from '../matches/match.fixture';
import { calendarWrites } from './calendar.writes';
import { aSeason } from './season.fixture';

class BreakingDocuments extends FakeDocuments {
  steps = 0;

  override transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
    return ++this.steps === 2 ? Promise.reject(new Error('cut')) : super.transaction(work);
  }
}

it('deletes the first part of a very large calendar when the last part cannot be stored', async () => {
  const documents = new BreakingDocuments();
  const start = calendarWrites(documents).startSeason({
    leagueId: 'liga',
    setupStatus: 'active',
    setupUpdatedAt: '2027-01-01T10:00:00.000Z',
    settings: aLeague().structureSettings,
    season: aSeason(),
    players: [],
    rounds: [],
    matches: Array.from({ length: 700 }, (_, index) => aMatch({ id: `match-${index}` })),
  });
  await expect(start).rejects.toThrow('cut');
  const [stored = [], removed = []] = documents.batches;
  expect(stored.length).toBeGreaterThan(400);
  expect(removed.map(({ kind, path }) => `${kind} ${path}`)).toEqual(stored.map(({ path }) => `remove ${path}`));
  expect(documents.written('leagues/liga')).toBeUndefined();
});
