import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { ClubJoinRequestService, normalizeJoinableClub } from './club-join-request.service';
import { FirebaseReadService } from '../data/firebase-read.service';
import { CurrentUserService } from '../session/current-user.service';
import { FirebaseAuthService } from '../session/firebase-auth.service';

openWorld();

describe('joining a club', () => {
  const clubs = () => TestBed.inject(ClubJoinRequestService);
  const signIn = (uid: string) =>
    TestBed.inject(FirebaseAuthService).signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');
  const actionFor = async (clubId: string) =>
    (await clubs().listJoinableClubs()).find((club) => club.id === clubId)?.action;

  beforeAll(() => hook('POST', 'reset', { seed: 'clube' }));

  it('opens the club after an admin accepts the request', async () => {
    await signIn('nuno');
    expect(await actionFor('clube-selvane')).toBe('request_join');
    await clubs().requestClubJoin('clube-selvane');
    expect(await actionFor('clube-selvane')).toBe('request_pending');

    await signIn('sofia');
    const { requests, joinRequestsEnabled } = await clubs().listClubJoinRequests('clube-selvane');
    expect([joinRequestsEnabled, requests.length]).toEqual([true, 1]);
    const requestId = requests[0]?.id ?? '';
    expect(await clubs().previewRequest(requestId)).toMatchObject({ candidates: [], canCreate: true });
    await clubs().resolveRequest(requestId, 'accepted', { resolutionMode: 'create' });

    const { user } = await signIn('nuno');
    const [club] = await TestBed.inject(FirebaseReadService).getAccessibleClubAccounts(user.uid);
    expect(club).toMatchObject({ id: 'clube-selvane', currentUserRole: 'member' });
  });

  it('keeps the number of open requests when the admin changes their profile', async () => {
    const { user } = await signIn('sofia');
    const users = TestBed.inject(CurrentUserService);
    const profile = users.setCurrentUserFromFirebaseUser(user);
    await clubs().listClubJoinRequests('clube-selvane');
    users.setCurrentUser({ ...profile, nickname: 'Sofi' });
    expect(clubs().waitingByClub().get('clube-selvane')).toBe(0);
  });

  it('fails with the error code of the server function', async () => {
    await signIn('ana');
    await expect(clubs().listClubJoinRequests('clube-marlume')).rejects.toMatchObject({
      code: 'functions/permission-denied',
    });
  });

  const club = { id: 'c', name: 'C', canRequest: true };
  it.each([
    [{ ...club, invitation: { id: 'i' }, request: { status: 'pending' } }, 'accept_invite'],
    [{ ...club, request: { status: 'pending' } }, 'request_pending'],
    [{ ...club, request: { status: 'rejected' } }, 'request_join'],
    [{ ...club, invitation: { id: 'i' }, action: 'request_join' }, 'request_join'],
  ] as const)('offers for %j: %s', (answered, action) => {
    expect(normalizeJoinableClub(answered).action).toBe(action);
  });
});
