import { effect, Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { watchOpenListeners } from '../../../testing/open-listeners';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { refusal } from '../../../testing/refusals';
import { collectionNames } from '../../core/data/collections';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DocumentStore } from '../../core/data/document-store';
import { LoadFailure } from '../../core/data/live-records';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { TrainingService } from './training.service';

openWorld();

const clubId = 'clube-marlume';
const coachId = `${clubId}-rui-lobo`;
const groupId = `${coachId}-segunda-1800`;
const refusedText = 'Este ambiente ainda não tem acesso à funcionalidade Aulas.';

const accounts = () => TestBed.inject(FirebaseAuthService);
const signIn = async (uid: string) => (await accounts().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026')).user;

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));
afterEach(() => localStorage.clear());

describe('training', () => {
  it('enrolls a player on request, and updates all listeners', async () => {
    const [ana, olga] = (await Promise.all(
      ['ana', 'olga'].map(async (uid) => (await openPlayer(uid)).get(TrainingService)),
    )) as [TrainingService, TrainingService];
    ana.ensureUserSubscription('ana', clubId);
    olga.ensureAdminRequestSubscription(clubId);
    for (const training of [ana, olga]) {
      training.ensureClubSubscription(` ${clubId} `);
      expect(training.getClubLoadState(clubId)).toBe('loading');
      await expect.poll(() => training.getClubLoadState(clubId)).toBe('loaded');
    }
    expect(ana.getOpenGroupsForClub(clubId).map(({ id }) => id)).toEqual([groupId]);

    // Server functions run as the last user who signed in.
    await signIn('ana');
    await ana.requestJoin(clubId, groupId);
    await expect.poll(() => olga.getPendingRequestsForClub(clubId)).toMatchObject([{ displayName: 'Ana Reis' }]);
    expect(ana.getUpcomingSessionsForUser(clubId, 'ana')).toEqual([]);

    await signIn('olga');
    await olga.resolveRequest(clubId, olga.getPendingRequestsForClub(clubId)[0]!.id, 'accepted');
    const mondays = () => ana.getUpcomingSessionsForUser(clubId, 'ana', { limit: 2 }).map(({ startsAt }) => startsAt);
    await expect.poll(mondays).toHaveLength(2);
    await expect.poll(() => ana.getRequestForGroupAndUser(groupId, 'ana')?.status).toBe('accepted');
    await expect
      .poll(() => ana.getNotificationsForUser('ana'))
      .toMatchObject([{ kind: 'training_join_request_accepted' }]);

    const [first, second] = mondays();
    const unavailability = [{ date: first!.slice(0, 10), kind: 'vacation' as const }];
    await olga.saveCoachUnavailability({ clubId, coachId, unavailability });
    await expect.poll(() => mondays()[0]).toBe(second);

    await olga.archiveCoach(clubId, coachId);
    await expect.poll(() => ana.getOpenGroupsForClub(clubId)).toEqual([]);
    expect([ana.getCoachesForClub(clubId).length, ana.getCoachesForClub(clubId, true).length]).toEqual([0, 1]);
  });

  it('returns the id of a new coach, and the number of new classes', async () => {
    const training = TestBed.inject(TrainingService);
    await signIn('olga');
    const { coachId } = await training.saveCoach({
      clubId,
      name: 'Inês Faria',
      description: '',
      availability: [{ id: 'terca', weekday: 2, startTime: '10:00', endTime: '12:00' }],
      status: 'active',
    });
    const plan = { clubId, coachId, durationMinutes: 60, capacity: 4, level: 'all' as const };
    expect(await training.generateGroups(plan)).toEqual({ createdCount: 2 });
  });
});

describe('the listeners of training', () => {
  const users = () => TestBed.inject(CurrentUserService);
  const training = () => TestBed.inject(TrainingService);
  const enter = async (uid: string) => users().setCurrentUser(users().profileFromFirebaseUser(await signIn(uid)));
  const follow = (uid: string) => {
    training().ensureClubSubscription(clubId);
    training().ensureUserSubscription(uid, clubId);
  };

  it('stop on sign-out, and start again for the next user without duplicates', async () => {
    const open = watchOpenListeners(TestBed.inject(DocumentStore));
    for (const uid of ['bruno', 'bruno', 'ana']) {
      await enter(uid);
      follow(uid);
      follow(uid);
      await expect.poll(() => training().getClubLoadState(clubId)).toBe('loaded');
      await expect.poll(() => training().enrollments().length).toBe(uid === 'bruno' ? 1 : 0);
      expect(open.size).toBe(5);

      await accounts().signOutCurrentUser();
      users().clearCurrentUser();
      TestBed.tick();
      expect(open.size).toBe(0);
      expect([training().groups(), training().getClubLoadState(clubId)]).toEqual([[], 'idle']);
    }
  });

  it('report an error for enrollments that could not be read, even if other data is loaded', async () => {
    await enter('bruno');
    const store = TestBed.inject(DocumentStore);
    const listen = store.listen.bind(store);
    const refusing = vi.spyOn(store, 'listen').mockImplementation((query, found, failed) => {
      if (query.collection !== collectionNames.trainingEnrollments) return listen(query, found, failed);
      failed(refusal('internal'));
      return () => undefined;
    });
    const places = () => training().answerEnrollments(clubId, 'bruno');
    follow('bruno');
    await expect.poll(() => training().getClubLoadState(clubId)).toBe('loaded');
    expect(places()).toBeInstanceOf(LoadFailure);

    refusing.mockRestore();
    follow('bruno');
    await expect.poll(places).toMatchObject([{ groupId }]);
  });

  it('report why access was denied, and start again on the next request', async () => {
    await enter('ana');
    await hook('POST', 'fail', { call: 'listen', code: 'permission-denied', times: 2 });
    const open = watchOpenListeners(TestBed.inject(DocumentStore));
    let runs = 0;
    effect(
      () => {
        runs++;
        training().ensureClubSubscription(clubId);
      },
      { injector: TestBed.inject(Injector) },
    );
    TestBed.tick();
    await expect.poll(() => training().getClubError(clubId)).toBe(refusedText);
    expect(training().getClubError(clubId, 'en-GB')).toBe('Training is not available here yet.');
    await expect.poll(() => open.size).toBe(0);
    TestBed.tick();
    expect([runs, training().getClubLoadState(clubId)]).toEqual([1, 'error']);

    training().ensureClubSubscription(clubId);
    await expect.poll(() => training().getClubLoadState(clubId)).toBe('loaded');
    expect(training().getClubError(clubId)).toBeNull();
  });
});
