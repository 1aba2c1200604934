import { inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ChatSessionTopic } from '../chat-session.topic';
import type { MentionNotificationsTopic } from './mention-notifications.topic';
import type { MessagePagesTopic } from './message-pages.topic';
import type { MessageStoreTopic } from './message-store.topic';

/** Of what the system told in the channels, and of the messages that call somebody. */
const notificationWindow = 60;
const mostNewMessages = 40;

export type ChannelEventsTopic = ReturnType<typeof channelEventsTopic>;

/**
 * What happened in the user's channels: the workflow of matches, and mentions. It is read once for each channel.
 * Afterwards the channel's own record, which is followed anyway, tells by its count that there is more.
 */
export function channelEventsTopic(
  session: ChatSessionTopic,
  store: MessageStoreTopic,
  pages: MessagePagesTopic,
  mentions: MentionNotificationsTopic,
) {
  const reader = inject(FirebaseReadService);
  /** By channel: how many of its messages have been looked at. */
  const heard = new Map<string, number>();

  /** Channels that fail are asked again the next time. `leagueId` is empty for the chat of a club. */
  async function bringEvents(leagueId: string, found: readonly ChatChannel[]): Promise<void> {
    const before = new Map(heard);
    const unheard = found.filter(({ id }) => !before.has(id));
    const grown = found.filter((channel) => countOf(channel) > (before.get(channel.id) ?? Infinity));
    for (const channel of [...unheard, ...grown]) heard.set(channel.id, countOf(channel));
    const isCurrent = session.watch();
    try {
      await Promise.all([
        bringWindow(leagueId, idsOf(unheard)),
        ...grown.map((channel) => bringLatest(channel, before.get(channel.id) ?? 0)),
      ]);
    } catch (error) {
      if (!isCurrent()) return;
      for (const { id } of unheard) heard.delete(id);
      for (const { id } of grown) heard.set(id, before.get(id) ?? 0);
      throw error;
    }
  }

  async function bringWindow(leagueId: string, channelIds: readonly string[]): Promise<void> {
    if (channelIds.length === 0) return;
    const isCurrent = session.watch();
    const read = (runsThem: boolean) =>
      Promise.all([
        reader.getRecentNotificationMessagesForChannels(channelIds, notificationWindow, runsThem),
        readMentions(leagueId, channelIds, runsThem),
      ]);
    // The chat of a club may hold groups of others.
    const runsThem = leagueId !== '' && session.runsClub();
    const [events, called] = await read(runsThem).catch((error: unknown) => {
      if (!runsThem) throw error;
      return read(false);
    });
    if (!isCurrent()) return;
    store.mergeMessages(events);
    mentions.replaceMentions(channelIds, called);
  }

  const readMentions = async (leagueId: string, channelIds: readonly string[], runsThem = false) =>
    (
      await Promise.all([
        leagueId
          ? reader.getRecentMentionMessagesForUser(leagueId, session.userId(), channelIds, notificationWindow, runsThem)
          : [],
        reader.getRecentMentionAllMessagesForChannels(channelIds, notificationWindow, runsThem),
      ])
    ).flat();

  async function bringLatest(channel: ChatChannel, known: number): Promise<void> {
    if (pages.isLive(channel.id) || (countOf(channel) === known + 1 && isSmallTalk(channel))) return;
    const isCurrent = session.watch();
    const latest = await readSince(known, channel.id, countOf(channel));
    if (!isCurrent()) return;
    store.mergeMessages(latest.filter(({ notificationEvent }) => notificationEvent));
    mentions.addMentions(latest.filter(mentions.isMessageMentioningCurrentUser));
  }

  /** What is posted while the answer is on its way pushes out of it what was asked for. */
  async function readSince(known: number, channelId: string, count: number): Promise<readonly ChatMessage[]> {
    const wanted = Math.min(count - known, mostNewMessages);
    const latest = await reader.getLatestMessagesForChannel(channelId, wanted);
    const newest = Math.max(...latest.map(({ sequence = 0 }) => sequence));
    return newest > count && wanted < mostNewMessages ? readSince(known, channelId, newest) : latest;
  }

  return {
    bringEvents,
    /** A message that called the user may have been taken back since. */
    async refreshMentions(leagueId: string): Promise<void> {
      const channelIds = mentions.channelsWithMentions();
      if (channelIds.length === 0) return;
      const isCurrent = session.watch();
      const called = await readMentions(leagueId, channelIds);
      if (isCurrent()) mentions.replaceMentions(channelIds, called);
    },
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const channelId of [...heard.keys()]) if (!isKept(channelId)) heard.delete(channelId);
    },
    reset: (): void => heard.clear(),
  };
}

const idsOf = (channels: readonly ChatChannel[]): string[] => channels.map(({ id }) => id);
const countOf = ({ messageCount = 0 }: ChatChannel): number => messageCount;

/** People are called by an at sign. The channel's record has `getChatMessagePreview` of its last message: a long one lacks its end. */
export const isSmallTalk = ({ lastMessageKind, lastMessageText = '' }: ChatChannel): boolean =>
  lastMessageKind === 'user' && !/[@…]/.test(lastMessageText);
