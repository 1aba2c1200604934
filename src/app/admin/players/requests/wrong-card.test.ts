import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { accountAccessTopic } from '../detail/account-access.topic';
import { openPlayersSection } from '../players-section.fixture';
import { joinRequestsTopic } from './join-requests.topic';

openWorld();

const put = (path: string, fields: object) => hook('PUT', `documents/${path}`, fields);

it('names the card that an account will be linked to, and separates the account from a wrong card', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const clubId = 'clube-marlume';
  await put('clubPlayers/rui', { clubId, displayName: 'Rui Vaz', email: 'rui@fora.test', accountStatus: 'local' });
  await put('clubPlayers/nuno', { clubId, displayName: 'Nuno Lima', accountStatus: 'local' });
  await put('clubPlayers/other', { clubId, displayName: 'Nuno Lima', accountStatus: 'local' });
  const request = { clubId, userId: 'nuno', displayName: 'Nuno Lima', email: 'nuno@clube.test', requestCount: 1 };
  await put(`clubJoinRequests/${clubId}__nuno`, { ...request, status: 'pending' });

  const { host, club, directory, detail, person } = await openPlayersSection();
  const requests = TestBed.runInInjectionContext(() => joinRequestsTopic(host, club, directory));
  const { loadClubJoinRequests: loadRequests } = requests;
  const around = { host, club, directory, closeDetails: detail.closePlayerDetails, loadRequests };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  const names = () => requests.pendingClubJoinRequests().map(({ displayName }) => displayName);
  await loadRequests();
  await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
  expect(requests.chosen()).toBeUndefined();

  const nuno = 'Nuno Lima (nuno@clube.test)';
  requests.selectClubJoinCandidate('nuno');
  expect(requests.chosen()).toEqual({ person: nuno, card: 'Nuno Lima (1)', isNamesake: true });
  requests.selectClubJoinCandidate('other');
  expect(requests.chosen()?.card).toBe('Nuno Lima (2)');
  requests.selectClubJoinCandidate('rui');
  expect(requests.chosen()).toEqual({ person: nuno, card: 'Rui Vaz (rui@fora.test)', isNamesake: false });
  expect(access.canSeparateAccount(person('Rui Vaz'))).toBe(false);
  await requests.confirmClubJoinResolution();
  await vi.waitFor(() => expect(access.canSeparateAccount(person('Rui Vaz'))).toBe(true));
  expect(names()).toEqual([]);

  // Rui asks again from another account. His card has no match among the free ones.
  await put(`clubJoinRequests/${clubId}__sofia`, {
    ...request,
    userId: 'sofia',
    displayName: 'Rui Vaz',
    status: 'pending',
  });
  await loadRequests();
  await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
  const unavailable = () => requests.unavailable().map(({ displayName }) => displayName);
  expect(unavailable()).toEqual(['Rui Vaz']);
  requests.query.set('vaz');
  expect(requests.filteredClubJoinCandidates()).toEqual([]);
  expect(unavailable()).toEqual(['Helena Vaz', 'Rui Vaz']);
  requests.closeClubJoinResolutionModal();

  await access.separateAccount(person('Rui Vaz'));
  expect(access.canSeparateAccount(person('Rui Vaz'))).toBe(false);
  expect(person('Rui Vaz')).toMatchObject({ email: 'rui@fora.test' });
  await vi.waitFor(() => expect(names()).toContain('Nuno Lima'));

  // He was accepted with a new card, but the answer was lost.
  await requests.openClubJoinResolutionModal(requests.pendingClubJoinRequests()[0]!);
  await put('clubPlayers/new', { clubId, userId: 'nuno', displayName: 'Nuno Lima', accountStatus: 'active' });
  await vi.waitFor(() => expect(club.cards().map(({ id }) => id)).toContain('new'));
  expect(unavailable()).toEqual([]);
});
