import { DestroyRef, effect, inject, untracked } from '@angular/core';

import { ChatService } from '../domain/chat/chat.service';
import { FriendlyMatchService } from '../domain/friendly-matches/friendly-match.service';
import type { InboxTopic } from './inbox/inbox.topic';
import type { PlayerTopic } from '../shared/player/player.topic';

const chatRealtimeConsumerId = 'tabs';

const nobody = { userId: '', leagueId: '', clubId: '' };

/** Keeps the data for badges and notifications live: the chat of one league or club, and notifications to the user. */
export function keepSessionLive(player: PlayerTopic, inbox: InboxTopic) {
  const chat = inject(ChatService);
  const friendlyMatches = inject(FriendlyMatchService);
  let active = nobody;

  function stopChat(): void {
    if (active.leagueId) chat.stopRealtimeChatForLeague(active.leagueId, chatRealtimeConsumerId);
    if (active.clubId) chat.stopRealtimeChatForClub(active.clubId, chatRealtimeConsumerId);
    active = nobody;
  }

  /** Follows the chat of the league, or else of the club. Repeated calls restart failed listeners. */
  function syncChatRealtimeForSession(forUserId: string, forLeagueId: string, forClubId: string): void {
    const userId = forUserId.trim();
    const leagueId = forLeagueId.trim();
    const clubId = leagueId ? '' : forClubId.trim();
    const isActive = active.userId === userId && active.leagueId === leagueId && active.clubId === clubId;
    if (!isActive) stopChat();
    if (!userId) return;
    if (leagueId) chat.startRealtimeChatForLeague(leagueId, chatRealtimeConsumerId);
    else if (clubId) chat.startRealtimeChatForClub(clubId, chatRealtimeConsumerId);
    else return;
    active = { userId, leagueId, clubId };
  }

  // Listeners start one after the other, so the data of the selected league has to come first.
  effect(() => {
    const isTooEarly = player.isLeagueOnItsWay();
    const [userId, leagueId, clubId] = [player.userId(), player.leagueId(), player.clubId()];
    untracked(() => {
      if (isTooEarly) return stopChat();
      syncChatRealtimeForSession(chat.userId(), leagueId, clubId);
      void inbox.ensurePersistedNotificationStateForUser(userId, leagueId);
      friendlyMatches.ensureUserNotificationsSubscription(userId);
    });
  });

  // Notifications about friendly matches show when these take place.
  effect(() => {
    if (!inbox.notificationsOpen()) return;
    const leagueIds = friendlyMatches.getNotificationsForUser(player.userId()).map(({ leagueId }) => leagueId);
    untracked(() => new Set(leagueIds).forEach((leagueId) => friendlyMatches.ensureLeagueSubscription(leagueId)));
  });

  inject(DestroyRef).onDestroy(stopChat);
}
