import { effect, inject, Injector, signal, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { withPatience } from '../../core/connection/patience';
import { Refusal } from '../../core/connection/refusal';
import type { League } from '../../core/data/leagues/league.record';
import { LiveContextService } from '../../core/start/live-context';
import { openOrOffer, tellPageFailure } from '../../core/start/ready-page';
import { ClubContextService } from '../../core/selection/club-context.service';
import { isSelectableClub } from '../../core/selection/league-club.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { whereabouts } from '../../core/tools/whereabouts';
import { pushRefusals } from './push-refusals.texts';
import { logFailure } from './push-registration.topic';
import { parsePushNotificationTarget, type PushNotificationTarget } from './push-target.rules';

/** Until the chat opens, the user could write in the previous one. */
const longestWait = 2000;

/** Opens the page of a tapped notification, once its user is signed in and their leagues are known. */
export function pushOpeningTopic(url: Signal<string>) {
  const injector = inject(Injector);
  const router = inject(Router);
  const { currentUser } = inject(CurrentUserService);
  const auth = inject(FirebaseAuthService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const pending = signal<PushNotificationTarget | null>(null);
  let last: PushNotificationTarget | undefined;

  const isSignedIn = (userId: string): boolean =>
    currentUser()?.id === userId && auth.getCurrentFirebaseUser()?.uid === userId;

  const isListed = (target: PushNotificationTarget): boolean =>
    isOfClub(target)
      ? clubs.availableClubs().some((club) => club.id === target.clubId && isSelectableClub(club))
      : leagues.getLeagueById(target.leagueId) !== null;

  effect(() => {
    const target = pending();
    const user = currentUser();
    if (!target || !user || !url().startsWith('/app/')) return;
    const isForUser = target.userId === user.id;
    if (isForUser && !isSignedIn(user.id)) return;
    pending.set(null);
    if (isForUser) untracked(() => open(target)).catch(logFailure('Não foi possível abrir a notificação.'));
  });

  async function open(target: PushNotificationTarget): Promise<void> {
    if (isListed(target)) return openListed(target);
    const isHere = whereabouts();
    // Leagues can share a channel. Its messages name the league of their author.
    const [sharing] = await leaguesWith(target.channelId);
    const failure = sharing ? undefined : await whyClosed(target);
    if (last !== target || !isSignedIn(target.userId)) return;
    if (sharing) return openOrOffer(isHere, () => openNotificationTarget(target, sharing.id));
    if (!failure) return openOrOffer(isHere, () => openListed(target));
    // Members without a league read the channels of the club.
    if (target.targetType === 'chat' && !leagues.selectedLeague()) return openOrOffer(isHere, () => openPage(target));
    if (!isHere()) return;
    await router.navigateByUrl('/app/home');
    tellPageFailure(failure);
  }

  /** Why the league or club of a notification is closed to the user. Undefined if it is open. */
  const whyClosed = (target: PushNotificationTarget): Promise<unknown> =>
    withPatience(injector.get(LiveContextService).confirms(() => isListed(target))).then(
      (isOpen) => (isOpen ? undefined : new Refusal(pushRefusals, 'closed')),
      (error: unknown) => error,
    );

  async function openListed(target: PushNotificationTarget): Promise<void> {
    if (!isOfClub(target)) return openNotificationTarget(target, target.leagueId);
    clubs.selectClubById(target.clubId ?? '');
    if (target.targetType !== 'chat') return openTrainingNotificationTarget(target);
    // The chat was deleted with its league. The home page has the list of notifications.
    await router.navigateByUrl('/app/home');
  }

  async function openNotificationTarget(target: PushNotificationTarget, leagueId: string): Promise<void> {
    const league = leagues.getLeagueById(leagueId);
    if (!league) return;
    const { targetType, channelId } = target;
    const isHere = whereabouts();
    const openId = leagues.selectedLeague()?.id;
    const mayStay = leagueId !== openId && targetType === 'chat';
    const staysOpen = mayStay && (await leaguesWith(channelId)).some(({ id }) => id === openId);
    if (!isSignedIn(target.userId)) return;
    if (!isHere()) return openOrOffer(isHere, () => openNotificationTarget(target, leagueId));
    if (!staysOpen) leagues.selectLeague(league);
    const refreshed = refresh(leagues.selectedLeague()?.id ?? leagueId);
    // The chat loads its own data. It opens at once, because the user could otherwise write in the previous chat.
    if (targetType !== 'chat') await refreshed;
    if (isSignedIn(target.userId)) await openOrOffer(isHere, () => openPage(target));
  }

  async function openPage(target: PushNotificationTarget): Promise<void> {
    const { targetType, category, divisionId, matchId, channelId, messageId } = target;
    if (targetType === 'match' && divisionId && matchId) {
      await router.navigate(['/app/league/division', divisionId, 'match', matchId]);
    } else if (targetType === 'admin') {
      await router.navigateByUrl('/app/admin');
    } else if (channelId && messageId) {
      const filter = category === 'chat' ? 'active' : 'matches';
      await router.navigate(['/app/chats'], { queryParams: { channelId, messageId, filter } });
      // The chats page reads its URL only when it opens.
      dispatchEvent(new CustomEvent('tovalo-open-chat-notification', { detail: { channelId, messageId } }));
    }
  }

  /** The leagues of the user that have this channel. Empty if it does not load in time. */
  async function leaguesWith(channelId: string | undefined): Promise<readonly League[]> {
    if (!channelId) return [];
    try {
      const { ChatService } = await import('../chat/chat.service');
      const chat = injector.get(ChatService);
      await withPatience(chat.ensureChannel(channelId), longestWait);
      return leagues
        .availableLeagues()
        .filter((league) => chat.getVisibleChannelsForLeague(league.id).some(({ id }) => id === channelId));
    } catch {
      return [];
    }
  }

  async function refresh(leagueId: string): Promise<void> {
    try {
      const { LeagueDataSyncService } = await import('../league-sync/league-data-sync.service');
      await injector.get(LeagueDataSyncService).ensureLeagueFresh(leagueId);
    } catch (error) {
      logFailure('O chat será aberto com os dados disponíveis.')(error);
    }
  }

  async function openTrainingNotificationTarget(target: PushNotificationTarget): Promise<void> {
    if (!isSignedIn(target.userId)) return;
    const { targetType, groupId, requestId } = target;
    if (targetType === 'training_admin') {
      await router.navigate(['/app/admin'], { queryParams: { section: 'training', requestId } });
    } else if (targetType === 'training' && groupId) {
      await router.navigate(['/app/aulas'], { queryParams: { groupId } });
    }
  }

  return {
    /** Opens the page of a tapped notification when possible. Only the last tap counts. Ignores invalid data. */
    tapped(data: unknown): void {
      const target = parsePushNotificationTarget(data);
      if (!target) return;
      last = target;
      pending.set(target);
    },
    openNotificationTarget,
    openTrainingNotificationTarget,
  };
}

const isOfClub = ({ targetType, leagueId }: PushNotificationTarget): boolean =>
  targetType === 'training' || targetType === 'training_admin' || (targetType === 'chat' && !leagueId);
