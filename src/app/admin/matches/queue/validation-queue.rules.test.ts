import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match } from '../../../core/data/matches/match.record';
import { listMatches, listOverdue, listPendingReschedules, buildReviewMatches } from '../lists/match-lists.rules';
import {
  filterOptions,
  getMatchValidationSearchBlob,
  isInFilter,
  sortMatchValidationItems,
} from './validation-queue.rules';

const now = new Date('2027-01-10T12:00:00Z');

const match = (id: string, fields: Partial<Match>): Match => aMatch({ id, courtName: 'Campo 1', ...fields });
const reason = 'Schedule change requested from chat.';
const requested = (requestedAt?: string) => ({ rescheduleMeta: { status: 'requested', requestedAt, reason } }) as const;

function queueOf(divisions: Record<string, readonly Match[]>) {
  const listed = Object.entries(divisions).flatMap(([name, matches]) =>
    listMatches(
      { id: name, seasonId: '', name, order: 1, maxPlayers: 8, preferredDaysOfWeek: [] },
      matches,
      [],
      null,
      () => 'Jornada 1',
    ),
  );
  return [
    ...listPendingReschedules(listed, 'pt-PT'),
    ...buildReviewMatches(listed, ['submitted', 'conflict', 'confirmed'], 'pt-PT'),
    ...listOverdue(listed, now, 'pt-PT'),
  ];
}

const queue = queueOf({
  'Divisão 10': [
    match('late', { scheduledDate: '2027-01-08', scheduledStartTime: '19:00' }),
    match('new', {
      status: 'submitted',
      workflowMeta: { submittedAt: '2027-01-10T10:00:00Z', submittedByName: 'Eva' },
    }),
  ],
  'Divisão 2': [
    match('disputed', {
      status: 'conflict',
      workflowMeta: { submittedAt: '2027-01-01T10:00:00Z', conflictMarkedAt: '2027-01-09T10:00:00Z' },
    }),
    match('confirmed', { status: 'confirmed' }),
    match('moved', requested('2027-01-09T09:00:00Z')),
    match('moved-too', requested()),
  ],
});

describe('queue of matches that need an admin', () => {
  it.each([
    ['priority', 'moved moved-too late disputed new confirmed'],
    ['oldest', 'late moved disputed new moved-too confirmed'],
    ['newest', 'moved moved-too new disputed late confirmed'],
    ['division', 'moved moved-too disputed confirmed late new'],
  ] as const)('sorted by %s is %s', (sort, expected) => {
    expect(
      sortMatchValidationItems(queue, sort)
        .map(({ matchId }) => matchId)
        .join(' '),
    ).toBe(expected);
  });

  it.each([
    ['divisão 2', 4],
    ['eva', 1],
    ['alteração de data pedida pelo chat', 2],
    ['divisao', 0],
    ['campo 1 ana / bruno', 6],
  ])('finds "%s" %i times', (term, count) => {
    expect(queue.filter((item) => getMatchValidationSearchBlob(item).includes(term))).toHaveLength(count);
  });

  it('counts a reschedule request as pending, and sorts divisions by number', () => {
    expect(queue.filter((item) => isInFilter(item, 'pending')).map(({ matchId }) => matchId)).toEqual([
      'moved',
      'moved-too',
      'new',
    ]);
    const options = filterOptions(queue, ({ divisionId: id, divisionName: name }) => ({ id, name }));
    expect(options.map(({ name, count }) => `${name}: ${count}`)).toEqual(['Divisão 2: 4', 'Divisão 10: 2']);
  });
});
