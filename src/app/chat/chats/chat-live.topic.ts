import { computed, effect, inject, untracked } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { injectBaseChannels } from '../../domain/chat/channels/base-channels';
import { ChatService } from '../../domain/chat/chat.service';
import type { ChannelSelectionTopic } from './channels/channel-selection.topic';
import type { ChatNoticesTopic } from './chat-notices.topic';
import type { ChatSceneTopic } from './chat-scene.topic';
import type { ChatViewTopic } from './chat-view.topic';
import { followKey } from '../../shared/follow-key';

const chatConsumerId = 'chat-page';
const realtimeMessageConsumerId = 'chats-page-active-channel';

/** Starts and stops the live queries of the page, and marks messages as read. */
export function chatLiveTopic(
  scene: ChatSceneTopic,
  view: ChatViewTopic,
  selection: ChannelSelectionTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const prepareBaseChannels = injectBaseChannels();
  const { leagueId, clubId } = scene;

  followKey(
    () => (view.chatPageActive() ? leagueId() : ''),
    (league) => {
      chat.startRealtimeChatForLeague(league, chatConsumerId);
      return () => chat.stopRealtimeChatForLeague(league, chatConsumerId);
    },
  );

  followKey(
    () => (view.chatPageActive() && !leagueId() ? clubId() : ''),
    (club) => {
      chat.startRealtimeChatForClub(club, chatConsumerId);
      chat.refreshChannelsForClub(club).catch((error: unknown) => {
        if (clubId() === club && !leagueId()) notices.fail(error, scene.texts().clubChatsLoadError);
      });
      return () => chat.stopRealtimeChatForClub(club, chatConsumerId);
    },
  );

  /** The channel of the visible conversation. Empty until the channel is loaded. */
  const openChannelId = (): string => {
    const channelId = view.isConversationVisible() ? selection.activeChannelId() : '';
    return channelId && chat.getChannelById(channelId) ? channelId : '';
  };
  followKey(openChannelId, (channelId) => {
    chat.startRealtimeMessagesForChannel(channelId, realtimeMessageConsumerId);
    return () => {
      chat.stopRealtimeMessagesForChannel(channelId, realtimeMessageConsumerId);
      chat.storeReadMarks();
    };
  });

  /**
   * A key that changes when an admin opens the page, and when the season's roster is locked. With each new key, the
   * general and division channels are created or updated. A failure is retried on the next visit.
   */
  const preparation = computed(() => {
    const league = view.chatPageActive() && scene.isAdminUser() ? leagueId() : '';
    return league && `${league} ${scene.activeSeason()?.rosterLockedAt ?? ''}`;
  });
  effect(() => {
    if (!preparation()) return;
    const league = untracked(scene.selectedLeague);
    if (league) untracked(() => void prepareChannels(league).catch(() => undefined));
  });

  async function prepareChannels(league: League): Promise<void> {
    // An older general channel has another id. If it were not loaded, a new one would replace it.
    await chat.refreshChannelsForLeague(league.id);
    await prepareBaseChannels([league], scene.language());
  }

  function markActiveChannelAsRead(): void {
    const channel = selection.activeChannel();
    if (channel) chat.markChannelAsReadById(channel.id, leagueId() || channel.leagueId);
  }

  /**
   * A key for the unread messages on the screen. Empty until the latest ones are there: all messages are marked as read
   * at once. If that fails, the next visit tries again.
   */
  const unseen = computed(() => {
    const isSeen = view.isConversationSeen() && !!scene.userId();
    const channelId = isSeen ? selection.activeChannelId() : '';
    const hasLatest = channelId !== '' && chat.hasLatestMessages(channelId);
    const last = hasLatest ? chat.getMessagesForChannelId(channelId).at(-1) : undefined;
    const count = last ? chat.getUnreadCountForChannel(channelId) : 0;
    return count > 0 ? `${channelId} ${last?.id} ${count}` : '';
  });
  let lastAutoReadKey = '';
  effect(() => {
    const key = unseen();
    if (!view.isConversationVisible()) lastAutoReadKey = '';
    if (!key || key === lastAutoReadKey) return;
    lastAutoReadKey = key;
    untracked(markActiveChannelAsRead);
  });

  /** One reason, also if several live queries have failed: they mostly fail together. */
  const messageError = computed(() =>
    leagueId() ? chat.getReasonForLeague(leagueId()) : chat.getReasonForClub(clubId()),
  );

  return {
    /** Starts all live queries again. This replaces only those that have failed. */
    retry(): void {
      const [league, club] = [leagueId(), clubId()];
      if (league) chat.startRealtimeChatForLeague(league, chatConsumerId);
      else if (club) chat.startRealtimeChatForClub(club, chatConsumerId);
      const channelId = openChannelId();
      if (channelId) chat.startRealtimeMessagesForChannel(channelId, realtimeMessageConsumerId);
    },
    /** Whether the list of channels is still loading. The first channel opens when the list is loaded. */
    isOpening: computed(
      () => !selection.isFilterKnown(selection.channelListFilter()) && selection.unreadCountError() === null,
    ),
    failure: computed(() => messageError() ?? selection.unreadCountError()),
    messageError,
  };
}
