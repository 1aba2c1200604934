import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { appContextGuard, signedInGuard } from '../start/guards';
import { adminRouteGuard } from './admin-route.guard';

openWorld();

@Component({ selector: 'app-blank', template: '' })
class BlankPage {}

const auth = () => TestBed.inject(FirebaseAuthService);

async function openAdmin(uid: string): Promise<string> {
  if (uid) await auth().signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/app/admin');
  return router.url;
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  for (const [userId, status] of Object.entries({ eva: 'active', filipe: 'invited', gil: 'disabled' })) {
    const member = { leagueId: 'liga-de-verao', userId, role: 'league_admin', status };
    await hook('PUT', `documents/leagueMembers/liga-de-verao__${userId}`, member);
    await hook('PUT', `documents/leagueMemberAccess/liga-de-verao/members/${userId}`, member);
  }
});
beforeEach(() =>
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        {
          path: 'app',
          canActivate: [signedInGuard],
          children: [
            {
              path: '',
              canActivate: [appContextGuard],
              children: [
                { path: 'admin', canActivate: [adminRouteGuard], component: BlankPage },
                { path: 'home', component: BlankPage },
              ],
            },
          ],
        },
        { path: '**', component: BlankPage },
      ]),
    ],
  }),
);
afterEach(async () => {
  if (auth().getCurrentFirebaseUser()) await auth().signOutCurrentUser();
  localStorage.clear();
});

it.each([
  ['', '/auth/login'],
  ['olga', '/app/admin'],
  ['rita', '/app/admin'],
  ['sofia', '/app/admin'],
  ['ana', '/app/home'],
  ['nuno', '/select-league?discover=1'],
  // An admin of this league only, and only while the membership is active.
  ['eva', '/app/admin'],
  ['filipe', '/app/home'],
  ['gil', '/app/home'],
])('leads "%s" from the dashboard to %s', async (uid, expected) => {
  expect(await openAdmin(uid)).toBe(expected);
});
