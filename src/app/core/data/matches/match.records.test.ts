/*
 * Checks how `mapMatch` and `mapFriendlyMatch` treat incomplete, invalid and outdated fields. The
 * first fills gaps and returns a match each time, while the second returns undefined if a required
 * field can't be read. The inputs are therefore mostly wrong on purpose, with just enough valid
 * fields around them.
 */
import { mapFriendlyMatch } from './friendly-match.record';
import { mapMatch } from './match.record';

/**
 * Has only the `toDate` method, which is enough to be read as an instant.
 */
const serverTime = { toDate: () => new Date('2026-02-03T19:00:00Z') };

describe('a match', () => {
  it('has at most five sets, and no score without a list', () => {
    // Six items go in and five come out. The text "6" and null each give 0:0 in their place, and
    // the sixth item is cut off.
    const set = { teamA: 7, teamB: 5 };
    const none = { teamA: 0, teamB: 0 };
    expect(mapMatch('m', { score: [set, { teamA: '6' }, null, set, set, set] }).score).toEqual([
      set,
      none,
      none,
      set,
      set,
    ]);
    // Invalid scores would distort the standings.
    expect(mapMatch('m', { score: [{ teamA: 700, teamB: -3 }] }).score).toEqual([{ teamA: 99, teamB: 0 }]);
    expect(mapMatch('m', { score: [] }).score).toEqual([]);
    expect(mapMatch('m', {}).score).toBeUndefined();
  });

  it('drops substitutions without an id or a time', () => {
    const request = { id: ' s1 ', replacedPlayerName: ' Ana ', requestedAt: serverTime, scoringMode: 'other' };
    // The first three each fail for another reason: a blank id, an empty time, and an array
    // instead of an object. Only the last is kept, with its texts trimmed and its scoring mode
    // replaced.
    const stored = [{ ...request, id: ' ' }, { ...request, requestedAt: '' }, [], request];
    expect(mapMatch('m', { substitutions: stored }).substitutions).toEqual([
      {
        id: 's1',
        status: 'requested',
        replacedPlayerName: 'Ana',
        requestedAt: '2026-02-03T19:00:00.000Z',
        scoringMode: 'replaced_player_zero_points',
      },
    ]);
    // Without the valid request the result is undefined, not an empty list.
    expect(mapMatch('m', { substitutions: stored.slice(0, 3) }).substitutions).toBeUndefined();
  });

  it.each([
    [{ submittedByName: '', resultPublishedChannelIds: [] }, undefined],
    [{ submittedAt: serverTime, conflictReason: 'Resultado errado' }, { conflictReason: 'Resultado errado' }],
  ])('reads only the known workflow fields: %j', (workflowMeta, known) => {
    // `toEqual` ignores properties that are undefined, so the dropped `submittedAt` need not be
    // listed.
    expect(mapMatch('m', { workflowMeta }).workflowMeta).toEqual(known);
  });

  it('ignores an unknown reschedule status or scheduling mode', () => {
    const match = mapMatch('m', {
      rescheduleMeta: { status: 'lost', reason: 'Chuva' },
      schedulingMeta: { mode: 'dice', manuallyAdjusted: true },
    });
    expect([match.rescheduleMeta, match.schedulingMeta]).toEqual([undefined, undefined]);
  });
});

describe('a friendly match', () => {
  // Valid as it stands, so that each test below fails or passes by the one field it changes.
  const stored = {
    leagueId: ' liga ',
    creatorUserId: 'ana',
    startsAt: serverTime,
    capacity: 4,
    level: 'm2',
    status: 'open',
  };

  it.each([
    ['intermediate', 'm3'],
    ['beginner', 'm5'],
    ['advanced', 'm1'],
    ['m6', 'm6'],
    ['m7', undefined],
  ])('stored with the level %s has the level %s', (level, read) => {
    expect(mapFriendlyMatch('f', { ...stored, level })?.level).toBe(read);
  });

  // A single bad required field is enough to reject the match.
  it.each([{ capacity: 6 }, { leagueId: ' ' }, { startsAt: undefined }, { status: 'full' }])(
    'with %j is not read',
    (change) => {
      expect(mapFriendlyMatch('f', { ...stored, ...change })).toBeUndefined();
    },
  );

  it('drops incomplete participants and publications', () => {
    const match = mapFriendlyMatch('f', {
      ...stored,
      type: 'Event',
      participants: [{ displayName: 'Ninguém' }, { userId: 'ana' }, 'bruno'],
      publications: [{ channelId: 'c' }, { channelId: 'c', messageId: 'm' }],
    });
    // `toMatchObject` ignores other properties of the match but compares the length of lists, so
    // an incomplete entry that was kept would fail the test. "Event" is read as "friendly" because
    // of its capital letter.
    expect(match).toMatchObject({
      leagueId: 'liga',
      startsAt: '2026-02-03T19:00:00.000Z',
      type: 'friendly',
      participants: [{ userId: 'ana', displayName: 'Jogador', joinedAt: '1970-01-01T00:00:00.000Z' }],
      publications: [{ channelId: 'c', channelTitle: '', messageId: 'm' }],
    });
  });
});
