/*
 * Measures how long `mapMatch` takes for a long list of matches and reports the time in the
 * metadata of the test, without asserting a limit.
 */
import { medianTime } from '../../../../testing/median-time';
import { mapMatch } from './match.record';

const stored = {
  divisionId: 'liga-season-1-division-1',
  roundId: 'liga-season-1-division-1-round-3',
  leagueId: 'liga',
  seasonId: 'liga-season-1',
  teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
  teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  score: [
    { teamA: 6, teamB: 4 },
    { teamA: 6, teamB: 3 },
  ],
  status: 'final',
  scheduledDate: '2026-12-21',
  scheduledStartTime: '19:00',
  scheduledEndTime: '20:30',
  courtName: 'Campo 1',
};

it('10,000 matches mapped', ({ task }) => {
  // The ids are built beforehand, so that the measured function does nothing but map.
  const ids = Array.from({ length: 10_000 }, (_, index) => `${stored.roundId}-match-${index}`);
  task.meta.milliseconds = medianTime(30, () => ids.map((id) => mapMatch(id, stored)));
});
