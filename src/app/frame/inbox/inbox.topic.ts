import { computed, inject, signal, type Signal } from '@angular/core';
import { Router, type Params } from '@angular/router';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { known, liveAnswer } from '../../core/data/live-records';
import type { NotificationItemKind, NotificationItems } from '../../core/data/people/notification-items';
import type { AppLanguage } from '../../core/language/app-language';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { clock } from '../../core/tools/clock';
import { sameFields, sameItems, uniqueById } from '../../core/tools/lists';
import { chatOpening } from '../../domain/chat/chat-opening';
import { ChatService } from '../../domain/chat/chat.service';
import { MatchRequestsService } from '../../domain/match-workflow/requests/match-requests.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { FriendlyMatchService } from '../../domain/friendly-matches/friendly-match.service';
import { RoundService } from '../../domain/matches/round.service';
import { TrainingService } from '../../domain/training/training.service';
import type { PlayerTopic } from '../../shared/player/player.topic';
import {
  buildAppNotifications,
  type AppNotification,
  type FoundNotification,
} from '../../domain/notifications/app-notification';
import {
  buildAppNotificationForMessage,
  buildChatMentionNotification,
} from '../../domain/notifications/chat-notifications.rules';
import {
  buildFriendlyMatchInboxNotification,
  isFriendlyMatchAhead,
} from '../../domain/notifications/friendly-match-notifications.rules';
import {
  buildMatchStateNotifications,
  buildSubstituteReleaseNotification,
} from '../../domain/notifications/match-notifications.rules';
import { buildTrainingInboxNotification } from '../../domain/notifications/training-notifications.rules';
import { marksTopic } from './marks.topic';

export type NotificationTab = 'unread' | 'read';

const pagesWithBell = ['/app/home', '/app/aulas', '/app/league', '/app/chats', '/app/profile'];

const pathOf = (url: string): string => url.split(/[?#]/, 1)[0] ?? '';

/** Builds the notification of each kind of record, apart from those of friendly matches and training. */
const itemBuilders: {
  readonly [Kind in NotificationItemKind]: (language: AppLanguage, item: NotificationItems[Kind]) => FoundNotification;
} = { substitute_released: buildSubstituteReleaseNotification };

export type InboxTopic = ReturnType<typeof inboxTopic>;

/** The list of notifications, derived from the data of the services. */
export function inboxTopic(player: PlayerTopic, currentUrl: Signal<string>) {
  const router = inject(Router);
  const showChat = chatOpening();
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const chat = inject(ChatService);
  const requests = inject(MatchRequestsService);
  const rounds = inject(RoundService);
  const friendlyMatches = inject(FriendlyMatchService);
  const training = inject(TrainingService);
  const leagueData = inject(LeagueDataSyncService);
  const reader = inject(FirebaseReadService);
  const marks = marksTopic(player.userId, player.leagueId);
  const { language, userId, leagueId } = player;

  const notificationsOpen = signal(false);
  const notificationTab = signal<NotificationTab>('unread');

  // Admins of a club see hundreds of match channels: a message only updates the notifications of its own channel.
  const channelOf = derivedByKey(
    (channelId) => chat.getChannelById(channelId),
    (a, b) => a === b || (!!a && !!b && sameFields(a, b)),
  );
  // Mentions also come from channels whose messages aren't loaded.
  const messagesOf = derivedByKey(
    (channelId) =>
      uniqueById([
        ...chat.getMessagesForChannelId(channelId),
        ...chat.getMentionNotificationMessagesForChannelId(channelId),
      ]),
    sameItems,
  );

  const channelNotifications = derivedByKey((channelId): readonly FoundNotification[] => {
    const channel = channelOf(channelId);
    const messages = messagesOf(channelId);
    if (!channel || messages.length === 0) return [];
    return messages.flatMap((message) => {
      if (message.step) {
        const place = { channel, requests: requests.ofChannel(channel) };
        return buildAppNotificationForMessage(language(), place, message) ?? [];
      }
      if (message.kind !== 'user') return [];
      if (!chat.isMessageMentioningCurrentUser(message)) return [];
      const read = !chat.isMessageUnreadForCurrentUser(message);
      return { ...buildChatMentionNotification(language(), channel, message), read };
    });
  });

  const chatNotifications = computed(() =>
    player.accessibleChannels().flatMap((channel) => channelNotifications(channel.id)),
  );

  const matchNotifications = computed(() => {
    const own = player
      .ownMatches()
      .filter((match) => !requests.of(match).scene.sentScore)
      .map((match) => {
        const mustConfirm = requests.of(match).result?.canApprove;
        return { match, mustConfirm, round: rounds.getRoundById(match.roundId)?.name || match.roundId };
      });
    return buildMatchStateNotifications(language(), leagueId(), own, clock.now());
  });

  const friendlyMatchNotifications = computed(() =>
    friendlyMatches
      .getNotificationsForUser(userId())
      .map((notification) => ({ notification, match: friendlyMatches.getMatch(notification.matchId) }))
      .filter(({ notification, match }) => isFriendlyMatchAhead(notification, match, clock.now()))
      .map(({ notification, match }) => buildFriendlyMatchInboxNotification(language(), notification, match)),
  );

  function notificationsOfKind<Kind extends NotificationItemKind>(kind: Kind): Signal<readonly FoundNotification[]> {
    const items = liveAnswer(() => (userId() ? reader.followNotificationItems(userId(), kind) : undefined));
    return computed(() => (known(items()) ?? []).map((item) => itemBuilders[kind](language(), item)));
  }
  const itemNotifications = (Object.keys(itemBuilders) as NotificationItemKind[]).map(notificationsOfKind);

  const trainingNotifications = computed(() =>
    training.getNotificationsForUser(userId()).map((notification) => {
      const { clubId, groupId, requestId } = notification;
      // The classes and coaches are only read while their names show.
      const groups = notificationsOpen() ? training.getGroupsForClub(clubId, true) : [];
      const found = groups.find(({ id }) => id === groupId);
      const coaches = found ? training.getCoachesForClub(clubId, true) : [];
      // Leave out the name of an archived coach.
      const isCoachGone = coaches.some(({ id, status }) => id === found?.coachId && status === 'archived');
      const group = found && isCoachGone ? { ...found, coachName: '' } : found;
      const request = training.getRequestsForClub(clubId).find(({ id }) => id === requestId);
      return buildTrainingInboxNotification(language(), notification, group, request);
    }),
  );

  const appNotifications = computed(() =>
    buildAppNotifications(
      [
        ...chatNotifications(),
        ...matchNotifications(),
        ...itemNotifications.flatMap((ofKind) => ofKind()),
        ...friendlyMatchNotifications(),
        ...trainingNotifications(),
      ],
      marks.read(),
      marks.deleted(),
    ),
  );
  const unreadAppNotifications = computed(() => appNotifications().filter(({ read }) => !read));
  const readAppNotifications = computed(() => appNotifications().filter(({ read }) => read));

  const failure = computed(() => (leagueId() ? leagueData.getLeagueError(leagueId()) : undefined));
  const shouldShowNotificationsWidget = computed(
    () => !!(leagueId() || player.clubId()) && pagesWithBell.includes(pathOf(currentUrl())),
  );

  const closeNotifications = (): void => notificationsOpen.set(false);

  function toggleNotifications(event: Event): void {
    event.stopPropagation();
    notificationsOpen.update((open) => !open);
    if (notificationsOpen() && leagueId()) void chat.ensureLeagueMessagesFresh(leagueId());
  }

  function deleteNotification({ id }: AppNotification, event: Event): void {
    event.stopPropagation();
    marks.markNotificationAsDeleted(id);
  }

  async function openNotification(item: AppNotification): Promise<void> {
    marks.markNotificationAsRead(item.id);
    closeNotifications();
    switch (item.targetType) {
      case 'match':
        return openMatch(item);
      case 'training_admin':
        return openInClub(item, '/app/admin', { section: 'training', requestId: item.requestId });
      case 'training':
        return openInClub(item, '/app/aulas', { groupId: item.groupId });
      case 'chat':
        return openChat(item);
    }
  }

  async function openMatch({ kind, leagueId: ofLeague = '', divisionId, matchId }: AppNotification): Promise<void> {
    if (!divisionId || !matchId) return;
    leagues.selectLeagueById(ofLeague);
    const queryParams = kind === 'submit_match_result' ? { focus: 'submit' } : undefined;
    await router.navigate(['/app/league/division', divisionId, 'match', matchId], { queryParams });
  }

  async function openInClub({ clubId = '' }: AppNotification, path: string, queryParams: Params): Promise<void> {
    if (clubs.selectClubById(clubId)) await router.navigate([path], { queryParams });
  }

  async function openChat({ kind, leagueId: ofLeague = '', channelId, messageId }: AppNotification): Promise<void> {
    // The chat was deleted with its league.
    const isGone = kind === 'open_match_cancelled' && !ofLeague;
    if (!channelId || isGone) return;
    const isListed = player.accessibleChannels().some(({ id }) => id === channelId);
    if (!isListed) leagues.selectLeagueById(ofLeague);
    const filter = kind === 'chat_mention' || kind.startsWith('open_match_') ? 'active' : 'matches';
    await showChat({ channelId, messageId, filter });
  }

  return {
    visibleAppNotifications: computed(() =>
      notificationTab() === 'unread' ? unreadAppNotifications() : readAppNotifications(),
    ),
    unreadAppNotificationCount: computed(() => unreadAppNotifications().length),
    readAppNotificationCount: computed(() => readAppNotifications().length),
    failure,
    /**
     * True while nothing of the selected league is loaded. Until then, an empty list doesn't mean that there are no
     * notifications.
     */
    isComing: player.isLeagueOnItsWay,
    notificationsOpen: notificationsOpen.asReadonly(),
    notificationTab: notificationTab.asReadonly(),
    shouldShowNotificationsWidget,
    toggleNotifications,
    closeNotifications,
    selectNotificationTab: (tab: NotificationTab): void => notificationTab.set(tab),
    openNotification,
    deleteNotification,
    ensurePersistedNotificationStateForUser: marks.ensurePersistedNotificationStateForUser,
  };
}
