import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { shown } from '../../../testing/touch';
import { requireAuth } from '../../core/connection/accounts';
import { awaitsRows } from '../../core/connection/late-rows';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { ChatsPage } from './chats.page';

openWorld({ rowsTake: 100 });

it('stops waiting for the channel of a link after the user has selected another league', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  TestBed.configureTestingModule({
    imports: [ChatsPage],
    providers: [provideIonicAngular(), provideRouter([{ path: 'app/chats', children: [] }])],
  });
  const { user } = await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const [read, leagues] = [TestBed.inject(FirebaseReadService), TestBed.inject(LeagueContextService)];
  TestBed.inject(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(user.uid));
  leagues.setAvailableLeagues(await read.getAccessibleLeagues(user.uid));
  leagues.selectLeague(leagues.getLeagueById('liga-de-verao')!);
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  await TestBed.inject(Router).navigateByUrl(`/app/chats?channelId=${channelId}`);
  const { componentInstance: page } = TestBed.createComponent(ChatsPage);
  page.ionViewWillEnter();
  await shown(() => page.chats.selection.activeChannel()?.id === channelId);

  leagues.selectLeague(leagues.getLeagueById('liga-noturna')!);
  page.chats.requests.ensureSelectedChannel();
  await expect.poll(awaitsRows).toBe(true);
  await expect.poll(awaitsRows, { timeout: 3000 }).toBe(false);
});
