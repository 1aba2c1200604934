import { computed, effect, inject, untracked } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { isKnown } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { chatAfterAction } from '../../domain/chat/chat-opening';
import { ChatService } from '../../domain/chat/chat.service';
import type { ToldOnce } from '../../domain/chat/messages/message-sending.topic';
import { beginMatchChannel, matchChannelRequest } from '../../domain/match-workflow/match-channel';
import { asStep } from '../../domain/match-workflow/messages/match-workflow';
import { MatchStepsService, type MatchStep } from '../../domain/match-workflow/match-steps.service';
import { substitutesToChoose } from '../../domain/match-workflow/requests/substitute-requests.rules';
import type { MatchFeedbackTopic } from './match-feedback.topic';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchChatTopic = ReturnType<typeof matchChatTopic>;

/** Opens the channel of the match, and creates it if needed. */
export function matchChatTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic, feedback: MatchFeedbackTopic) {
  const chat = inject(ChatService);
  const beginOpening = chatAfterAction();
  const steps = inject(MatchStepsService);
  const { mayWriteInChats } = inject(GlobalAdminAccessService);
  const { match, language, sentences } = scene;
  const opening = oneAtATime(feedback.showError);

  /** The match is final, or was not played before its season was closed. Its channel is then archived. */
  const isOver = computed(() => match()?.status === 'final' || scene.isUnplayed());

  // Archived channels aren't loaded with the others.
  effect(() => {
    const league = scene.selectedLeague();
    const matchId = isOver() ? match()?.id : undefined;
    if (!league || !matchId || !scene.canOpenChat()) return;
    void chat.ensureChannel(chat.getMatchChannelId(league.id, matchId)).catch(() => undefined);
  });
  effect(() => {
    const [shown, channel] = [match(), scene.requests().scene.channel];
    if (!shown || !channel || !scene.canOpenChat()) return;
    void untracked(() => steps.closeLeftOpen(shown, channel, { language: language(), page: 'match' }));
  });

  const getCurrentMatchChatChannel = (): ChatChannel | undefined => scene.requests().scene.channel;

  const ensureCurrentMatchChatChannel = (shown: Match): ChatChannel | null =>
    scene.selectedLeague()
      ? chat.ensureMatchChannel(matchChannelRequest(shown, scene.members(), labels.placeLabel()))
      : null;

  const aboutMatch = (shown: Match): ToldOnce => steps.messageAbout(shown, asStep.begun(''), { language: language() });

  /** The match's channel, for an operation that posts a message there, and the first message if the channel is new. */
  const channelFor = (shown: Match): Pick<MatchStep, 'channel' | 'about'> => ({
    channel: ensureCurrentMatchChatChannel(shown) ?? undefined,
    about: aboutMatch(shown),
  });

  /** Creates the channel and posts its first message. The channel opens even if only this message fails. */
  async function maybePostMatchChatCreatedMessage(channel: ChatChannel, shown: Match): Promise<void> {
    if (channel.status === 'archived') return;
    try {
      await beginMatchChannel(chat, channel, aboutMatch(shown));
    } catch (error) {
      if (!chat.getChannelById(channel.id)) throw error;
      console.error('Failed to begin a match channel:', error);
    }
  }

  async function openChatAt(messageId?: string): Promise<void> {
    const shown = match();
    if (!shown) return;
    await opening.run(async (isHere) => {
      const openChat = beginOpening();
      const held = getCurrentMatchChatChannel();
      const channel = held ?? (isOver() ? null : ensureCurrentMatchChatChannel(shown));
      if (!channel) return feedback.fail(sentences().chatUnavailable);
      if (!held) await maybePostMatchChatCreatedMessage(channel, shown);
      // Read the channel again: if it wasn't loaded before, it may be archived.
      const { status } = getCurrentMatchChatChannel() ?? channel;
      const isHistory = status === 'archived';
      await openChat({ channelId: channel.id, isHistory, messageId }, isHere);
    }, sentences().chatUnavailable);
  }

  return {
    openingMatchChat: opening.busy,
    canShowMatchChatCard: computed(
      () =>
        scene.canOpenChat() && match() !== null && (!!getCurrentMatchChatChannel() || (!isOver() && mayWriteInChats())),
    ),
    getMatchChatOpenLabel: computed(() => {
      const channel = getCurrentMatchChatChannel();
      if (opening.busy()) return sentences().openingChat;
      // Offer to create a channel only once the league's channels are loaded: the match may already have one.
      const channels = chat.answerChannelsForLeague(scene.selectedLeague()?.id ?? '');
      if (!channel && isKnown(channels)) return sentences().createChat;
      return channel?.status === 'archived' ? sentences().viewHistory : sentences().openChat;
    }),
    ensureCurrentMatchChatChannel,
    channelFor,
    openOrCreateMatchChat: (): Promise<void> => openChatAt(),
    /** Opens the chat at the message where the user can answer the proposed date. */
    answerDateInChat: (): Promise<void> =>
      openChatAt(scene.requests().schedule.find(({ canApprove }) => canApprove)?.messageId),
    /** Opens the chat at the message where the user can choose a substitute. */
    chooseSubstituteInChat: (request = substitutesToChoose(scene.requests())[0]): Promise<void> =>
      openChatAt(request?.messageId),
  };
}
