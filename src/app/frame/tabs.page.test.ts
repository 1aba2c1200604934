import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';

import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { ClubContextService } from '../core/selection/club-context.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { collectionNames } from '../core/data/collections';
import type { DocumentQuery } from '../core/data/document';
import { DocumentStore } from '../core/data/document-store';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { PlatformAdminService } from '../core/rights/platform-admin.service';
import { startClock } from '../core/tools/clock';
import { SupportSessionService, type PlatformSupportSession } from '../core/session/support-session.service';
import { ChatService } from '../domain/chat/chat.service';
import { appNotificationKinds, type AppNotification } from '../domain/notifications/app-notification';
import { supportTopic } from './support.topic';
import { TabsPage } from './tabs.page';

openWorld();

@Component({ selector: 'app-blank', template: '' })
class BlankPage {}

const clubId = 'clube-marlume';
const [verao, noturna] = ['liga-de-verao', 'liga-noturna'] as const;
const leagues = () => TestBed.inject(LeagueContextService);
const select = (leagueId: string) => leagues().selectLeague(leagues().getLeagueById(leagueId)!);

/** The tabs page of a seeded player, with the club and leagues that the guards would have loaded. */
async function openShell(uid: string) {
  const { user } = await TestBed.inject(FirebaseAuthService).signInWithEmailPassword(`${uid}@clube.test`, 'Padel2026');
  TestBed.inject(CurrentUserService).setCurrentUserFromFirebaseUser(user);
  const read = TestBed.inject(FirebaseReadService);
  TestBed.inject(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(uid));
  leagues().setAvailableLeagues(await read.getAccessibleLeagues(uid));
  select(verao);
  const fixture = TestBed.createComponent(TabsPage);
  await fixture.whenStable();
  return fixture;
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const eva = { leagueId: verao, userId: 'eva', role: 'league_admin', status: 'active' };
  await hook('PUT', `documents/leagueMembers/${verao}__eva`, eva);
  await hook('PUT', `documents/leagueMemberAccess/${verao}/members/eva`, eva);
  const request = { clubId, groupId: 'turma', userId: 'ana', status: 'pending' };
  await hook('PUT', `documents/clubAccounts/${clubId}/trainingJoinRequests/r1`, request);
});
beforeEach(() =>
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), provideRouter([{ path: '**', component: BlankPage }])],
  }),
);
afterEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

it('follows the chat of one league only, even after a hundred switches, and of none when it is destroyed', async () => {
  const open = new Set<DocumentQuery>();
  const documents = TestBed.inject(DocumentStore);
  const listen = documents.listen.bind(documents);
  vi.spyOn(documents, 'listen').mockImplementation((query, ...heard) => {
    if (query.collection !== collectionNames.chatChannelMemberships) return listen(query, ...heard);
    open.add(query);
    // A refresh unsubscribes after the first answer.
    queueMicrotask(() => heard[0]([]));
    return () => open.delete(query);
  });
  const followed = () => [...open].map(({ where }) => where?.find(([field]) => field === 'leagueIds')?.[2]);

  const fixture = await openShell('ana');
  // The chat waits for the league's own data.
  await expect.poll(followed).toEqual([verao]);
  for (let change = 0; change < 50; change++) {
    for (const league of [noturna, verao]) {
      select(league);
      await fixture.whenStable();
      await expect.poll(followed).toEqual([league]);
    }
  }

  const chat = TestBed.inject(ChatService);
  chat.startRealtimeChatForLeague(verao, 'another page');
  fixture.destroy();
  expect(followed()).toEqual([verao]);
  chat.stopRealtimeChatForLeague(verao, 'another page');
  expect(followed()).toEqual([]);
});

it('counts the waiting matches of all divisions for an admin whose rights load late', async () => {
  const { componentInstance: shell } = await openShell('eva');
  expect([shell.player.canAccessAdmin(), shell.player.adminPendingActionCount()]).toEqual([false, 0]);
  const access = `documents/userClubAccess/eva/clubs/${clubId}`;
  const { data } = await hook<{ data: object }>('GET', access);
  await hook('PUT', access, { ...data, role: 'club_admin' });
  // A submitted result, an overdue match without a result, and a request for a lesson.
  await expect.poll(() => shell.player.adminPendingActionCount()).toBe(3);
  expect(TestBed.inject(ClubContextService).selectedClub()?.currentUserRole).toBe('club_admin');
});

it('counts requests for lessons for admins who decide on them', async () => {
  const { componentInstance: shell } = await openShell('olga');
  await expect.poll(() => shell.player.adminPendingActionCount()).toBe(3);
});

it('selects the league of a friendly match, then opens its message', async () => {
  const { componentInstance: shell } = await openShell('ana');
  const kind = 'open_match_joined';
  await shell.inbox.openNotification({
    ...appNotificationKinds[kind],
    ...{ kind, id: 'friendly:n1', leagueId: noturna, channelId: 'c1', messageId: 'm1' },
  } as AppNotification);
  expect(leagues().selectedLeague()?.id).toBe(noturna);
  expect(TestBed.inject(Router).url).toBe('/app/chats?channelId=c1&filter=active&messageId=m1');
});

it('notifies the home page of every tap on its tab, even if it is already shown', async () => {
  const { componentInstance: shell } = await openShell('ana');
  const reset = vi.fn();
  window.addEventListener('tovalo:resetHomeView', reset);
  for (const path of ['/app/home', '/app/home', '/app/chats']) {
    const tap = new Event('ionTabButtonClick', { cancelable: true });
    await shell.navigateToTabRoot(tap, path);
    expect([tap.defaultPrevented, TestBed.inject(Router).url]).toEqual([true, path]);
  }
  window.removeEventListener('tovalo:resetHomeView', reset);
  expect(reset).toHaveBeenCalledTimes(2);
});

describe('the end of a support session', () => {
  const session: PlatformSupportSession = {
    ...{ id: 's1', clubId, clubName: 'Clube Marlume', actorUserId: 'plataforma', reason: 'Calendário' },
    ...{ status: 'active', expiresAt: '2100-01-01T00:00:00.000Z' },
  };

  it.each([
    ['ends', undefined, true],
    ['was over', 'functions/deadline-exceeded', true],
    ['was ended elsewhere', 'functions/failed-precondition', true],
    ['cannot be reached', 'functions/unavailable', false],
  ])('of a session that %s', async (_, code, isOver) => {
    const ending = vi.spyOn(TestBed.inject(PlatformAdminService), 'endSupportSession');
    if (code) ending.mockRejectedValue({ code });
    else ending.mockResolvedValue();
    const loadPage = vi.fn();
    const support = TestBed.runInInjectionContext(() => supportTopic(signal('en-GB'), loadPage));
    TestBed.inject(SupportSessionService).activate(session);

    await Promise.all([support.endSupportSession(), support.endSupportSession()]);
    expect(ending).toHaveBeenCalledExactlyOnceWith('s1');
    expect(support.supportSession()).toEqual(isOver ? null : session);
    expect(support.supportError()).toBe(isOver ? null : 'Could not end the session. Try again.');
    expect(loadPage.mock.calls).toEqual(isOver ? [['/platform/clubs']] : []);
    expect(support.endingSupport()).toBe(false);
  });

  it('comes with the expiry in an app that was left open', () => {
    vi.useFakeTimers({ now: new Date('2026-05-04T10:00:00Z') });
    startClock(document);
    vi.spyOn(TestBed.inject(PlatformAdminService), 'getSupportSession').mockResolvedValue(session);
    const loadPage = vi.fn();
    const support = TestBed.runInInjectionContext(() => supportTopic(signal('en-GB'), loadPage));
    TestBed.inject(SupportSessionService).activate({ ...session, expiresAt: '2026-05-04T11:00:00Z' });
    TestBed.tick();
    vi.advanceTimersByTime(59 * 60_000);
    TestBed.tick();
    expect(support.supportSession()).not.toBeNull();
    vi.advanceTimersByTime(60_000);
    TestBed.tick();
    expect([support.supportSession(), loadPage.mock.calls]).toEqual([null, [['/platform/clubs?support=ended']]]);
    vi.useRealTimers();
  });

  it('is noticed when the session ends in another window', async () => {
    vi.useFakeTimers({ now: new Date('2026-05-04T10:00:00Z') });
    const asked = vi.spyOn(TestBed.inject(PlatformAdminService), 'getSupportSession');
    asked.mockRejectedValueOnce({ code: 'functions/unavailable' });
    asked.mockRejectedValueOnce({ code: 'functions/failed-precondition' });
    const loadPage = vi.fn();
    const support = TestBed.runInInjectionContext(() => supportTopic(signal('en-GB'), loadPage));
    TestBed.inject(SupportSessionService).activate({ ...session, expiresAt: '2026-05-04T11:00:00Z' });
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(30_000);
    expect(support.supportSession()).not.toBeNull();
    await vi.advanceTimersByTimeAsync(30_000);
    expect([support.supportSession(), loadPage.mock.calls]).toEqual([null, [['/platform/clubs?support=ended']]]);
    vi.useRealTimers();
  });
});
