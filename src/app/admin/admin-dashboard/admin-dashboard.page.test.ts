import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { expect, it, vi } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { LiveContextService } from '../../core/start/live-context';
import { toStoredText } from '../../core/tools/stored-text';
import { DialogsService } from '../../shared/dialogs.service';
import { ActionMessagesService } from '../shared/action-messages.service';
import { AdminDashboardPage } from './admin-dashboard.page';
import { clubIdentity } from './club-identity.rules';

openWorld();
const divisionId = 'liga-de-verao-season-1-division-2';

/** Opens the dashboard as the owner of the seeded club. */
async function openDashboard() {
  await hook('POST', 'reset', { seed: 'clube' });
  await TestBed.configureTestingModule({
    imports: [AdminDashboardPage],
    providers: [provideRouter([]), provideIonicAngular()],
  }).compileComponents();
  const { user } = await TestBed.inject(FirebaseAuthService).signInWithEmailPassword('olga@clube.test', 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const read = TestBed.inject(FirebaseReadService);
  TestBed.inject(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(user.uid));
  TestBed.inject(LeagueContextService).setAvailableLeagues(await read.getAccessibleLeagues(user.uid));
  TestBed.inject(LiveContextService);
  const fixture = TestBed.createComponent(AdminDashboardPage);
  await fixture.whenStable();
  return fixture.componentInstance;
}

it('confirms only submitted results', async () => {
  const page = await openDashboard();
  const found = () => page.activeSeasonMatches().find(({ status }) => status === 'submitted');
  await expect.poll(found, { timeout: 30_000 }).toBeDefined();
  const id = found()?.id ?? '';
  const stored = async () => (await hook<{ data: object }>('GET', `documents/matches/${id}`)).data;

  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await page.confirmPendingMatch(divisionId, id);
  expect(await stored()).toMatchObject({ status: 'submitted' });
  confirm.mockResolvedValue(true);
  const running = page.confirmPendingMatch(divisionId, id);
  expect(page.isConfirmingMatch(divisionId, id)).toBe(true);
  await running;
  expect(page['messages'].actionToast()?.message).toMatch(/^Jogo validado e fechado: .+ vs .+\.$/);
  expect(await stored()).toMatchObject({
    status: 'final',
    workflowMeta: { confirmedByUserId: 'olga', finalizedByUserId: 'olga' },
  });
  await page.confirmPendingMatch(divisionId, id);
  expect(page['messages'].actionToast()).toEqual({
    tone: 'error',
    message: 'Só jogos submetidos podem ser confirmados.',
  });
});

it('stays in its section while another tab sends a new league', async () => {
  const page = await openDashboard();
  const before = page['sections'].selectedSection();
  const key = 'tovalo-typed olga new-league clube-marlume';
  localStorage.setItem(key, toStoredText({ fields: {}, sent: { requestId: 'a' } }));
  window.dispatchEvent(new StorageEvent('storage', { key }));
  TestBed.tick();
  expect([before, page['sections'].selectedSection()]).toEqual(['overview', 'overview']);
});

it("renames the club in all of its leagues, or shows why it can't", async () => {
  const page = await openDashboard();
  const details = page['clubDetails'];
  const type = (name: string) => {
    const field = Object.assign(document.createElement('input'), { value: name });
    field.addEventListener('input', details.onAdminClubNameInput);
    field.dispatchEvent(new Event('input'));
  };
  details.openAdminClubDetails();
  expect(details.adminClubName()).toBe('Clube Marlume');
  type(' M ');
  await details.saveAdminClubDetails();
  expect(details.adminClubError()).toBe('Indica um nome de clube entre 2 e 120 caracteres.');

  type('Padel Marlume');
  await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
  await details.saveAdminClubDetails();
  expect(details.adminClubError()).toBe('Não tens permissão para alterar a identidade deste clube.');
  expect(page.selectedLeague()?.clubName).toBe('Clube Marlume');

  await details.saveAdminClubDetails();
  expect([details.adminClubDetailsOpen(), page.selectedLeague()?.clubName]).toEqual([false, 'Padel Marlume']);
  const leagues = await hook<{ data: { clubName: string } }[]>('GET', 'collections/leagues');
  expect(leagues.map(({ data }) => data.clubName)).toEqual(['Padel Marlume', 'Padel Marlume']);
});

it('shows each result for the same time, an error before a success', () => {
  vi.useFakeTimers();
  const messages = TestBed.configureTestingModule({ providers: [ActionMessagesService] }).inject(ActionMessagesService);
  const after = (milliseconds: number) => {
    TestBed.tick();
    vi.advanceTimersByTime(milliseconds);
    return messages.actionToast()?.message;
  };
  messages.message.set('Feito');
  messages.error.set('Falhou');
  expect(after(3000)).toBe('Falhou');
  messages.error.set('Falhou outra vez');
  expect(after(4400)).toBe('Falhou outra vez');
  expect(after(200)).toBeUndefined();
  vi.useRealTimers();
});

it.each([
  ['Clube de Marlume Norte', 'MN'],
  ['Clube do', 'CP'],
  ['', 'CP'],
])('shortens the club name "%s" to %s', (name, initials) => {
  expect(clubIdentity({ name }, null).initials).toBe(initials);
});

it('posts the substitute requests that another device has left, while the dashboard is open', async () => {
  const page = await openDashboard();
  const later = { timeout: 30_000 };
  const isComing = ({ status }: { status: string }) => status === 'scheduled';
  await expect.poll(() => page.activeSeasonMatches().some(isComing), later).toBe(true);
  const { id, teamA } = page.activeSeasonMatches().filter(isComing).at(-1)!;
  const path = `documents/matches/${id}`;
  const { data } = await hook<{ data: object }>('GET', path);
  const request = {
    id: 'left',
    status: 'requested',
    origin: 'season_withdrawal',
    replacedPlayerId: teamA.player1Id ?? '',
    replacedPlayerName: teamA.player1Name,
    requestedAt: new Date(Date.now() - 120_000).toISOString(),
    scoringMode: 'replaced_player_zero_points',
  };
  await hook('PUT', path, { ...data, substitutions: [request] });
  const asked = async () => {
    const messages = await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/messages');
    return messages.filter(({ data: told }) => told['systemKind'] === 'substitute_requested').length;
  };
  await expect.poll(asked, later).toBe(1);
});
