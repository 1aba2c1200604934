import { effect, inject, Injector, signal, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { withPatience } from '../../core/connection/patience';
import { openOrOffer } from '../../core/start/ready-page';
import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { whereabouts } from '../../core/tools/whereabouts';
import { logFailure } from './push-registration.topic';
import { parsePushNotificationTarget, type PushNotificationTarget } from './push-target.rules';

/** Until the chat opens, the user could write in the previous one. */
const longestWait = 2000;

/** Opens the page of a tapped notification, once its user is signed in and the data is loaded. */
export function pushOpeningTopic(url: Signal<string>) {
  const injector = inject(Injector);
  const router = inject(Router);
  const { currentUser } = inject(CurrentUserService);
  const auth = inject(FirebaseAuthService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const pending = signal<PushNotificationTarget | null>(null);

  const isSignedIn = (userId: string): boolean =>
    currentUser()?.id === userId && auth.getCurrentFirebaseUser()?.uid === userId;

  const isLoaded = (target: PushNotificationTarget): boolean =>
    isOfClub(target)
      ? clubs.availableClubs().some(({ id }) => id === target.clubId)
      : leagues.availableLeagues().length > 0;

  effect(() => {
    const target = pending();
    const user = currentUser();
    if (!target || !user || !url().startsWith('/app/')) return;
    const isForUser = target.userId === user.id;
    if (isForUser && !(isSignedIn(user.id) && isLoaded(target))) return;
    pending.set(null);
    if (isForUser) untracked(() => open(target)).catch(logFailure('Não foi possível abrir a notificação.'));
  });

  function open(target: PushNotificationTarget): Promise<unknown> {
    if (!isOfClub(target)) return openNotificationTarget(target, target.leagueId);
    clubs.selectClubById(target.clubId ?? '');
    // The chat was deleted with its league. The home page has the list of notifications.
    return target.targetType === 'chat' ? router.navigateByUrl('/app/home') : openTrainingNotificationTarget(target);
  }

  async function openNotificationTarget(target: PushNotificationTarget, leagueId: string): Promise<void> {
    const league = leagues.getLeagueById(leagueId);
    if (!league) return;
    const { targetType, channelId } = target;
    const isHere = whereabouts();
    const isElsewhere = leagueId !== leagues.selectedLeague()?.id;
    const staysOpen = isElsewhere && targetType === 'chat' && (await isInOpenLeague(channelId));
    if (!isSignedIn(target.userId)) return;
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

  /** Whether the open league has this channel, which several leagues can share. Then it stays open. */
  async function isInOpenLeague(channelId = ''): Promise<boolean> {
    try {
      const { ChatService } = await import('../chat/chat.service');
      const chat = injector.get(ChatService);
      await withPatience(chat.ensureChannel(channelId), longestWait);
      const leagueId = leagues.selectedLeague()?.id ?? '';
      return chat.getVisibleChannelsForLeague(leagueId).some(({ id }) => id === channelId);
    } catch {
      return false;
    }
  }

  async function refresh(leagueId: string): Promise<void> {
    try {
      const { LeagueDataSyncService } = await import('../league-sync/league-data-sync.service');
      await injector.get(LeagueDataSyncService).ensureLeagueFresh(leagueId, { maxAgeMs: 0 });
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
      if (target) pending.set(target);
    },
    openNotificationTarget,
    openTrainingNotificationTarget,
  };
}

const isOfClub = ({ targetType, leagueId }: PushNotificationTarget): boolean =>
  targetType === 'training' || targetType === 'training_admin' || (targetType === 'chat' && !leagueId);
