import { expect, it } from 'vitest';

import type { Fields } from '../documents/values';
import { measureCall } from '../hosted/meter';
import { callables } from './callables';
import { openWorld } from './calls.fixture';

const marlume = 'clube-marlume';

/** A platform with this many clubs, each with 40 cards and as many invites. */
function openPlatform(clubs: number) {
  const { world, call } = openWorld();
  const club = world.documents.get('clubAccounts/clube-selvane')!.fields;
  world.serve((draft) => {
    for (let number = 3; number <= clubs; number += 1) {
      const clubId = `clube-${number}`;
      draft.set(`clubAccounts/${clubId}`, { ...club, id: clubId, name: `Clube ${number}`, slug: clubId } as Fields);
      for (let place = 0; place < 40; place += 1) {
        const id = `${clubId}__player__${place}`;
        const normalizedEmail = `${id}@clube.test`;
        draft.set(`clubPlayers/${id}`, { clubId, normalizedEmail, accountStatus: 'invited' });
        draft.set(`clubInvites/${id}`, { clubId, playerId: id, normalizedEmail, status: 'pending' });
      }
    }
  });
  return {
    world,
    /** Calls the function, and returns how many documents it reads in the hosted project. */
    async readsOf(uid: string, name: string, data: Record<string, unknown> = {}): Promise<number> {
      const account = world.accounts.get(uid)!;
      const caller = { ...account, claims: account.claims };
      const { read } = await measureCall(world, callables.get(name)!, {
        caller,
        data: { ...data },
        origin: '',
        from: '',
      });
      call(uid, name, data);
      return read;
    },
  };
}

/** The calls of both apps, from the search for a club until an admin has admitted the player. */
const requestId = `${marlume}__nuno`;
const admission: readonly (readonly [uid: string, name: string, data?: Record<string, unknown>])[] = [
  ['nuno', 'listJoinableClubs'],
  ['nuno', 'requestClubJoin', { clubId: marlume }],
  ['nuno', 'listJoinableClubs'],
  ['olga', 'listClubJoinRequests', { clubId: marlume }],
  ['olga', 'previewClubJoinRequest', { requestId }],
  ['olga', 'resolveClubJoinRequest', { requestId, decision: 'accepted', resolutionMode: 'create' }],
  ['olga', 'listClubJoinRequests', { clubId: marlume }],
  // The answered request and the new club are two changes.
  ['nuno', 'listJoinableClubs'],
  ['nuno', 'listJoinableClubs'],
];

/** The reads of the list of clubs, and of all other calls. */
async function readsOfAdmission(clubs: number) {
  const { readsOf } = openPlatform(clubs);
  const reads = { list: 0, rest: 0 };
  for (const [uid, name, data] of admission) {
    const read = await readsOf(uid, name, data);
    if (name === 'listJoinableClubs') reads.list += read;
    else reads.rest += read;
  }
  return reads;
}

it('a newcomer reads one document for each club in the list, and a few others', async () => {
  const [few, many] = [await readsOfAdmission(3), await readsOfAdmission(50)];
  expect(many.rest).toBe(few.rest);
  expect(many.list - few.list).toBe(4 * 47);
  expect(few.list).toBeLessThan(50);
});

it('the list of the platform counts leagues and players without reading them', async () => {
  const reads = await Promise.all(
    [3, 50].map((clubs) => openPlatform(clubs).readsOf('plataforma', 'platformListClubs')),
  );
  // The club and two counts. The added clubs have the same owner, whose profile is read once.
  expect(reads[1]! - reads[0]!).toBe(3 * 47);
});
