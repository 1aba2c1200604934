import { FakeDocuments } from '../../../../testing/fake-documents';
import { fieldDeletion, type StoredFields } from '../document';
import { aMatch } from './match.fixture';
import type { Match, MatchSubstitution } from './match.record';
import { matchWrites } from './match.writes';

async function written(match: Partial<Match>, options?: { deleteEmptySchedule?: boolean }): Promise<StoredFields> {
  const store = new FakeDocuments();
  await matchWrites(store).upsertMatch(aMatch({ id: 'jogo', ...match }), options);
  return store.written('matches/jogo') ?? {};
}

describe('upsertMatch', () => {
  it('deletes what the workflow lacks', async () => {
    const { workflowMeta } = await written({
      workflowMeta: { submittedByName: 'Ana', submittedAt: '', upcomingPublishedChannelIds: [] },
    });
    const fields = Object.entries(workflowMeta as StoredFields);
    expect(fields).toHaveLength(22);
    expect(fields.filter(([, value]) => value !== fieldDeletion)).toEqual([
      ['submittedByName', 'Ana'],
      ['upcomingPublishedChannelIds', []],
    ]);
    expect(Object.values((await written({}))['workflowMeta'] as StoredFields)).toEqual(Array(22).fill(fieldDeletion));
  });

  it('deletes an emptied schedule only for the caller that lets people empty it', async () => {
    const emptied: Partial<Match> = {
      scheduledDate: '2026-02-03',
      scheduledStartTime: '',
      schedulingMeta: { mode: 'fallback_default' },
    };
    expect(await written(emptied)).toMatchObject({
      scheduledDate: '2026-02-03',
      scheduledStartTime: undefined,
      scheduledEndTime: undefined,
      schedulingMeta: { mode: 'fallback_default', note: undefined },
    });
    expect(await written(emptied, { deleteEmptySchedule: true })).toMatchObject({
      scheduledDate: '2026-02-03',
      scheduledStartTime: fieldDeletion,
      scheduledEndTime: fieldDeletion,
      schedulingMeta: { mode: 'fallback_default', note: fieldDeletion },
    });
  });

  it('leaves out incomplete substitutions and empty details', async () => {
    const complete: MatchSubstitution = {
      id: 's1',
      status: 'requested',
      replacedPlayerName: 'Ana',
      partnerPlayerName: '',
      requestedAt: '2026-02-03T19:00:00.000Z',
      scoringMode: 'replaced_player_zero_points',
    };
    const { partnerPlayerName: _, ...stored } = complete;
    expect(
      await written({
        substitutions: [complete, { ...complete, requestedAt: '' }],
        rescheduleMeta: { status: 'requested', reason: '' },
        entryCode: ' ',
        score: [],
      }),
    ).toMatchObject({
      substitutions: [stored],
      rescheduleMeta: { status: 'requested' },
      entryCode: fieldDeletion,
      score: [],
    });
  });
});
