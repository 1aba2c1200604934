import { mapDivisionMember } from './division-member.record';
import { mapLeagueMemberAccess } from './league-member.record';
import { mapPenalty } from './penalty.record';
import { mapPlayerAvailabilitySlots } from './player-availability.record';
import { mapSeasonTransitionSummary } from './season-transition.record';

const serverTime = { toDate: () => new Date('2026-02-03T19:00:00Z') };

describe('a division member', () => {
  it.each([
    ['without a time', { effectiveAt: undefined }],
    ['with an unknown destination', { destination: 'beach' }],
    ['with an unknown status', { status: 'planned' }],
  ])('ignores a roster exit %s', (_, change) => {
    const seasonRosterExit = { status: 'withdrawn', destination: 'substitute', effectiveAt: serverTime, ...change };
    expect(mapDivisionMember('m', { seasonRosterExit }).seasonRosterExit).toBeUndefined();
  });

  it('keeps its points after a roster exit by default', () => {
    const exitWith = (preserveHistoricalPoints: unknown) =>
      mapDivisionMember('m', {
        seasonRosterExit: {
          status: 'withdrawn',
          destination: 'inactive',
          effectiveAt: serverTime,
          preserveHistoricalPoints,
        },
      }).seasonRosterExit;
    expect(exitWith('false')).toMatchObject({
      effectiveAt: '2026-02-03T19:00:00.000Z',
      preserveHistoricalPoints: true,
    });
    expect(exitWith(false)).toMatchObject({ preserveHistoricalPoints: false, annulHistoricalPoints: false });
  });

  it('is a placeholder only if it names the replaced player', () => {
    const placeholderFor = (replacedUserId: string) =>
      mapDivisionMember('m', { seasonPlaceholder: { kind: 'sub', replacedMemberId: ' m2 ', replacedUserId } });
    expect(placeholderFor(' ').seasonPlaceholder).toBeUndefined();
    expect(placeholderFor('ana').seasonPlaceholder).toMatchObject({ replacedMemberId: 'm2', replacedUserId: 'ana' });
  });
});

it.each([
  [{ value: 2 }, 2, ['p-legacy-adjustment']],
  [{ value: 2, adjustments: [{ pointsDelta: 1 }, { id: 'late', pointsDelta: -3 }] }, -2, ['p-adjustment-1', 'late']],
  [{ value: 2, adjustments: [] }, 2, []],
  [{}, 0, []],
])('a penalty stored as %j has the value %d', (stored, value, ids) => {
  const penalty = mapPenalty('p', stored);
  expect(penalty.value).toBe(value);
  expect(penalty.adjustments.map(({ id }) => id)).toEqual(ids);
});

it('the copy of a membership for the access rules gets its missing ids from its path', () => {
  expect(mapLeagueMemberAccess('liga', 'ana', { role: 'owner' })).toMatchObject({
    id: 'liga__ana',
    leagueId: 'liga',
    userId: 'ana',
    role: 'player',
    status: 'active',
  });
});

it('lists keep invalid items with default values', () => {
  expect(mapPlayerAvailabilitySlots(['x'])).toEqual([
    { id: 'slot-1', dayOfWeek: 1, startTime: '19:00', endTime: '20:30', active: true },
  ]);
  expect(mapSeasonTransitionSummary({ divisions: [null] }).divisions).toEqual([
    { divisionNumber: 0, promoted: [], stayed: [], relegated: [] },
  ]);
});
