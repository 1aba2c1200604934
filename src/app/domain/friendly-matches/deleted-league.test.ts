import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { FriendlyMatchService } from './friendly-match.service';

openWorld({ rowsTake: 10_000 });

it('has no friendly matches in a deleted league, without waiting for its rows', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await TestBed.inject(FirebaseAuthService).signInWithEmailPassword('ana@clube.test', 'Padel2026');
  const matches = TestBed.inject(FriendlyMatchService);
  // A shared channel can still name it. The app remembers refusals, so a second run needs another id.
  const leagueId = crypto.randomUUID();
  matches.ensureLeagueSubscription(leagueId);
  await expect.poll(() => matches.answerForLeague(leagueId), { timeout: 5000 }).toEqual([]);
});
