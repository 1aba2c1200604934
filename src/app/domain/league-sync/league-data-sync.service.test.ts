import { TestBed } from '@angular/core/testing';
import { disableNetwork, enableNetwork } from 'firebase/firestore';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { enterLeague } from '../../../testing/opened-league';
import { getDatabaseOrNull } from '../../core/connection/database-connection';
import { CodedError } from '../../core/connection/failure.rules';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { lastAnswers } from '../../core/data/last-answers';
import { failureOf, isKnown } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { MatchService } from '../matches/match.service';
import { SeasonContextService } from '../seasons/season-context.service';
import { LeagueDataSyncService } from './league-data-sync.service';

openWorld();

const league = 'liga-de-verao';
const season = `${league}-season-1`;
const divisionIds = [1, 2].map((number) => `${season}-division-${number}`);
const sync = () => TestBed.inject(LeagueDataSyncService);
const areRead = () => divisionIds.map((id) => isKnown(TestBed.inject(MatchService).answerForDivision(id)));
const isSeasonRead = () => isKnown(sync().answerForActiveSeason(league));
const matchesIn = (id: string) => TestBed.inject(MatchService).getMatchesForDivision(id).length;

beforeEach(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague(league, 'ana');
});

it('loads the division of the user with the league, and the others for a page that shows the season', async () => {
  await sync().ensureLeagueFresh(league);
  expect(sync().syncState().get(league)).toMatchObject({ loading: false, loaded: true });
  expect(areRead()).toEqual([true, false]);
  expect(isSeasonRead()).toBe(false);

  await sync().ensureActiveSeasonOverviewFresh(league);
  expect(areRead()).toEqual([true, true]);
  expect(isSeasonRead()).toBe(true);
});

it('shows changes of other users without reloading, including a new season', async () => {
  await sync().ensureLeagueFresh(league);
  const before = matchesIn(divisionIds[0]!);
  const match = { divisionId: divisionIds[0], status: 'scheduled' };
  await hook('PUT', `documents/matches/${divisionIds[0]}-round-9-match-1`, match);
  await expect.poll(() => matchesIn(divisionIds[0]!)).toBe(before + 1);

  const next = `${league}-season-2`;
  await hook('PUT', `documents/seasons/${season}`, { leagueId: league, status: 'closed' });
  await hook('PUT', `documents/seasons/${next}`, { leagueId: league, status: 'active' });
  await hook('PUT', `documents/divisions/${next}-division-1`, { seasonId: next, name: 'A nova' });
  const divisions = () => TestBed.inject(DivisionService).getDivisionsForSeason(next);
  await expect.poll(() => divisions()[0]?.name).toBe('A nova');
  expect(TestBed.inject(SeasonContextService).getActiveSeasonForLeague(league)?.id).toBe(next);
});

it('loads the players of another division when the user becomes a substitute there', async () => {
  await sync().ensureLeagueFresh(league);
  const path = `documents/matches/${divisionIds[1]}-round-3-match-1`;
  const { data } = await hook<{ data: Record<string, unknown> }>('GET', path);
  const card = (uid: string) => `clube-marlume__player__${uid}`;
  const replaced = { replacedPlayerId: card('eva'), replacedPlayerName: 'Eva Couto' };
  const substitute = { substitutePlayerId: card('ana'), substitutePlayerName: 'Ana Reis' };
  const request = { id: 's', status: 'assigned', requestedAt: new Date().toISOString() };
  await hook('PUT', path, { ...data, substitutions: [{ ...request, ...replaced, ...substitute }] });
  const players = () => TestBed.inject(DivisionMembershipService).getMembersForDivision(divisionIds[1]!);
  await expect.poll(() => players().length).toBe(4);
});

it('loads the new season of a league that is shown but not selected', async () => {
  await sync().ensureActiveSeasonOverviewFresh(league);
  const leagues = TestBed.inject(LeagueContextService);
  leagues.selectLeague({ ...leagues.getLeagueById(league)!, id: 'liga-noturna' });
  const next = `${league}-season-2`;
  await hook('PUT', `documents/seasons/${season}`, { leagueId: league, status: 'closed' });
  await hook('PUT', `documents/seasons/${next}`, { leagueId: league, status: 'active' });
  for (const number of [1, 2]) {
    await hook('PUT', `documents/divisions/${next}-division-${number}`, { seasonId: next, name: `Divisão ${number}` });
  }
  const isNextKnown = () =>
    TestBed.inject(SeasonContextService).getActiveSeasonForLeague(league)?.id === next &&
    TestBed.inject(DivisionService).getDivisionsForSeason(next).length === 2 &&
    isSeasonRead();
  await expect.poll(isNextKnown).toBe(true);
});

it('reports why a season is missing, and loads it when the connection is back', async () => {
  TestBed.resetTestingModule();
  lastAnswers.forget();
  await disableNetwork(getDatabaseOrNull()!);
  await sync().ensureLeagueFresh(league);
  expect(sync().syncState().get(league)).toMatchObject({
    loaded: false,
    error: expect.stringContaining('Sem ligação'),
  });
  expect(failureOf(sync().answerForActiveSeason(league))).toContain('Sem ligação');

  await enableNetwork(getDatabaseOrNull()!);
  await sync().ensureLeagueFresh(league);
  expect(sync().syncState().get(league)).toMatchObject({ loaded: true, error: undefined });
  expect(failureOf(sync().answerForActiveSeason(league))).toBeUndefined();
});

it('has no error any more when the data has arrived after a break in the first load', async () => {
  // The owner has no division: nothing about her changes when the data arrives.
  await enterLeague(league, 'olga');
  await disableNetwork(getDatabaseOrNull()!);
  await sync()
    .ensureLeagueFresh(league)
    .catch(() => undefined);
  expect(sync().getLeagueError(league)).toContain('Sem ligação');
  await enableNetwork(getDatabaseOrNull()!);
  await expect
    .poll(() => sync().syncState().get(league), { timeout: 10_000 })
    .toMatchObject({ loaded: true, error: undefined });
});

it('has no error for a loaded league while the connection is lost', async () => {
  await sync().ensureLeagueFresh(league);
  const summary = vi.spyOn(TestBed.inject(FirebaseReadService), 'getSeasonTransitionSummaryForLeague');
  summary.mockRejectedValueOnce(new CodedError('unavailable'));
  await expect(sync().refreshLeague(league)).rejects.toThrow('unavailable');
  expect(sync().syncState().get(league)).toMatchObject({ loading: false, loaded: true, error: undefined });
});

it('resets its state for the next user', async () => {
  await sync().ensureLeagueFresh(league);
  TestBed.inject(LeagueContextService).setAvailableLeagues([]);
  TestBed.inject(CurrentUserService).currentUser()!;
  await enterLeague(league, 'bruno');
  expect(sync().hasLeagueLoaded(league)).toBe(false);
  expect(areRead()).toEqual([false, false]);
});
