import { FakeDocuments } from '../../../../testing/fake-documents';
import { fieldDeletion, type StoredFields } from '../document';
import type { Payload } from '../write-values';
import { aMatch } from './match.fixture';
import type { Match, MatchSubstitution } from './match.record';
import { matchPayload, matchWrites } from './match.writes';

const written = (match: Partial<Match>, options?: { deleteEmptySchedule?: boolean }): StoredFields =>
  matchPayload(aMatch({ id: 'jogo', ...match }), options);

describe('a stored match', () => {
  it('is overwritten only if it has not changed since it was read', async () => {
    const read = aMatch({ id: 'jogo', updatedAt: '2026-02-03T19:00:00.000Z' });
    const replace = async (updatedAt?: string) => {
      const store = new FakeDocuments(updatedAt ? { 'matches/jogo': { updatedAt } } : {});
      await matchWrites(store).upsertMatch(read);
      return store.log;
    };
    expect(await replace()).toEqual(['merge matches/jogo']);
    expect(await replace(read.updatedAt)).toEqual(['merge matches/jogo']);
    await expect(replace('2026-02-03T19:00:01.000Z')).rejects.toMatchObject({ code: 'aborted' });
  });

  it('has all fields of its record but the accounts, which only the server writes', () => {
    type MatchWithReferee = Match & { readonly referee?: string };
    // @ts-expect-error A new field must be written, or be named as left out.
    const payload: Payload<MatchWithReferee, 'playerUserIds'> = matchPayload(aMatch({ playerUserIds: ['ana'] }));
    expect(payload).not.toHaveProperty('playerUserIds');
  });

  it('deletes missing workflow fields', () => {
    const { workflowMeta } = written({
      workflowMeta: { submittedByName: 'Ana', submittedAt: '', upcomingPublishedChannelIds: [] },
    });
    const fields = Object.entries(workflowMeta as StoredFields);
    expect(fields).toHaveLength(22);
    expect(fields.filter(([, value]) => value !== fieldDeletion)).toEqual([
      ['submittedByName', 'Ana'],
      ['upcomingPublishedChannelIds', []],
    ]);
    expect(Object.values(written({})['workflowMeta'] as StoredFields)).toEqual(Array(22).fill(fieldDeletion));
  });

  it('deletes an empty schedule only with `deleteEmptySchedule`', () => {
    const emptied: Partial<Match> = {
      scheduledDate: '2026-02-03',
      scheduledStartTime: '',
      schedulingMeta: { mode: 'fallback_default' },
    };
    expect(written(emptied)).toMatchObject({
      scheduledDate: '2026-02-03',
      scheduledStartTime: undefined,
      scheduledEndTime: undefined,
      schedulingMeta: { mode: 'fallback_default', note: undefined },
    });
    expect(written(emptied, { deleteEmptySchedule: true })).toMatchObject({
      scheduledDate: '2026-02-03',
      scheduledStartTime: fieldDeletion,
      scheduledEndTime: fieldDeletion,
      schedulingMeta: { mode: 'fallback_default', note: fieldDeletion },
    });
  });

  it('has no incomplete substitutions and no empty details', () => {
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
      written({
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
