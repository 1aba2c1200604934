import { TestBed } from '@angular/core/testing';

import { aDivision } from '../core/data/competition/division.fixture';
import { aSeason } from '../core/data/competition/season.fixture';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { aLeague } from '../core/data/leagues/league.fixture';
import { aMatch } from '../core/data/matches/match.fixture';
import type { Match } from '../core/data/matches/match.record';
import { LeagueContextService } from '../core/selection/league-context.service';
import { pause } from '../core/tools/time';
import { DialogsService } from './dialogs.service';
import { injectMatchQuestions } from './match-questions';

const slot = { scheduledDate: '2026-05-12', scheduledStartTime: '19:00', courtName: 'Campo 1' };
const own = aMatch(slot);
const known = aMatch({ ...slot, id: 'known' });
const newcomer = aMatch({ ...slot, id: 'new', teamA: { player1Name: 'Eva', player2Name: 'Gil' } });

type Found = readonly Match[] | Error;

/** Moves a match to a court, with other matches there before and after it is stored. */
function take(before: Found, after: Found, answersTake = 0, moved = own) {
  const league = aLeague();
  TestBed.inject(LeagueContextService).setAvailableLeagues([league]);
  let [found, milliseconds] = [before, 0];
  Object.assign(TestBed.inject(FirebaseReadService), {
    isConfigured: () => true,
    getSeasonsForLeague: async () => [aSeason({ status: 'active' })],
    getDivisionsForSeason: async () => [aDivision()],
    getMatchesOn: async () => {
      if (milliseconds > 0) await pause(milliseconds);
      if (found instanceof Error) throw found;
      return found;
    },
  });
  const told = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  const questions = TestBed.runInInjectionContext(injectMatchQuestions);
  const end = questions.takeCourt(league, moved, 'pt-PT', async () => {
    [found, milliseconds] = [after, answersTake];
    return moved;
  });
  return { end, told };
}

it.each<[string, Found, Found, string, number]>([
  ['the court is free', [own], [own], 'stored', 0],
  ['another match was moved there meanwhile', [], [own, newcomer], 'shared', 1],
  ['the user already knows the other match', [known], [own, known], 'stored', 1],
  ['somebody has joined them', [known], [own, known, newcomer], 'shared', 2],
  ['the second check fails', [], new Error('offline'), 'stored', 0],
])('checks the court again after storing a match: %s', async (_, before, after, end, times) => {
  const taking = take(before, after);
  expect(await taking.end).toBe(end);
  expect(taking.told).toHaveBeenCalledTimes(times);
  if (end !== 'shared') return;
  const { message } = taking.told.mock.lastCall![0];
  expect(message).toContain('Eva / Gil');
  expect(message).not.toContain('Ana / Bruno');
});

it('asks before it moves a match to a time at which one of its players has another one', async () => {
  const seats = { player1Name: 'Ana', player1Id: 'ana', player2Name: 'Bruno' };
  const others = { player1Name: 'Eva', player2Name: 'Gil' };
  const hers = { player1Name: 'Ana', player2Name: 'Rui' };
  const elsewhere = aMatch({ ...slot, id: 'other', courtName: 'Campo 2', teamA: hers, teamB: others });
  const { end, told } = take([elsewhere], [elsewhere], 0, { ...own, teamA: seats });
  expect(await end).toBe('stored');
  expect(told).toHaveBeenCalledOnce();
  expect(told.mock.lastCall![0]).toMatchObject({ heading: 'Há quem já jogue a essa hora' });
  expect(told.mock.lastCall![0].message).toContain('Ana tem outro jogo a essa hora');
});

it('ends before a slow second check, and still reports its result', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { end, told } = take([], [own, newcomer], 10_000);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await end).toBe('stored');
  expect(told).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(5000);
  expect(told).toHaveBeenCalledOnce();
});
