import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { isKnown } from '../../core/data/live-records';
import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { addDays, localDate } from '../../core/tools/calendar.rules';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { AdminWorkService } from './admin-work.service';

openWorld();

const leagueId = 'liga-de-verao';

/** Signs in an admin, and opens the league. */
async function openWork(): Promise<AdminWorkService> {
  const { user } = await TestBed.inject(FirebaseAuthService).signInWithEmailPassword('olga@clube.test', 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const read = TestBed.inject(FirebaseReadService);
  TestBed.inject(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(user.uid));
  const leagues = TestBed.inject(LeagueContextService);
  leagues.setAvailableLeagues(await read.getAccessibleLeagues(user.uid));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  return TestBed.inject(AdminWorkService);
}

it('counts the same matches before and after the season is loaded', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const stored = await hook<{ id: string; data: Record<string, unknown> }[]>('GET', 'collections/matches');
  const today = localDate(new Date());
  const day = (date: string, time = '00:00') => ({
    scheduledDate: date,
    scheduledStartTime: time,
    scheduledEndTime: time,
  });
  const requested = { rescheduleMeta: { status: 'requested' } };
  const states = [
    day(addDays(today, -3)),
    // Ended last midnight.
    day(addDays(today, -1)),
    day(today, '23:59'),
    day(addDays(today, 3)),
    { ...day(addDays(today, 3)), courtName: '' },
    { ...day(addDays(today, 3)), scheduledStartTime: undefined },
    { ...day(addDays(today, -3)), scheduledStartTime: undefined },
    { ...day(addDays(today, 3)), scheduledDate: undefined },
    { ...day(addDays(today, -3)), ...requested },
    { ...day(addDays(today, 3)), ...requested },
    { ...day(addDays(today, -3)), ...requested, status: 'submitted' },
    { ...day(addDays(today, -3)), status: 'conflict' },
    { ...day(addDays(today, -3)), status: 'final' },
    { scheduledDate: undefined, scheduledStartTime: undefined },
    { scheduledDate: undefined, scheduledStartTime: undefined, courtName: '' },
  ];
  const known = stored.filter(({ id }) => id.startsWith(leagueId));
  for (const { id, data } of known) await hook('PUT', `documents/matches/${id}`, { ...data, status: 'final' });
  for (const [index, state] of states.entries()) {
    const { id, data } = known[index % known.length]!;
    const match = { ...data, id: `${id}-${index}`, status: 'scheduled', ...state };
    await hook('PUT', `documents/matches/${match.id}`, match);
  }

  const work = await openWork();
  const isWholeSeasonRead = () => isKnown(TestBed.inject(LeagueDataSyncService).answerForActiveSeason(leagueId));
  await expect.poll(() => work.counts().matches).toBe(13);
  // Another admin resolves the conflict, and undoes it.
  const [{ id, data }] = (await hook<typeof stored>('GET', 'collections/matches')).filter(
    (one) => one.data['status'] === 'conflict',
  ) as [(typeof stored)[number]];
  await hook('PUT', `documents/matches/${id}`, { ...data, status: 'final' });
  await expect.poll(() => work.counts().matches).toBe(12);
  await hook('PUT', `documents/matches/${id}`, data);
  await expect.poll(() => work.counts().matches).toBe(13);
  expect(isWholeSeasonRead()).toBe(false);
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
  expect(isWholeSeasonRead()).toBe(true);
  expect(work.counts().matches).toBe(13);
});

it('loads the join requests once, and again after a failure or a change', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const list = vi.spyOn(TestBed.inject(ClubJoinRequestService), 'listClubJoinRequests');
  list.mockRejectedValueOnce(new Error('The connection was lost.'));
  const work = await openWork();
  await expect.poll(() => work.counts().chat).toBe(0);
  await expect.poll(() => list).toHaveBeenCalledTimes(1);
  work.recount();
  await expect.poll(() => work.counts().players).toBe(0);
  work.recount();
  await hook('PUT', 'documents/clubJoinRequests/r', { clubId: 'clube-marlume', status: 'pending' });
  await expect.poll(() => work.counts().players).toBe(1);
  expect(list).toHaveBeenCalledTimes(3);
});
