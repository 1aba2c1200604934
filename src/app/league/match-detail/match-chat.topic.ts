import { computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Match } from '../../core/data/matches/match.record';
import { matchNamesOf } from '../../core/player-names.rules';
import { foldText } from '../../core/text-keys';
import { ChatService } from '../../domain/chat/chat.service';
import {
  matchChatCreatedMessage,
  matchFinalizedMessage,
  playersLabel,
  resultRejectedMessage,
  resultSubmittedMessage,
  slotLabel,
  type WorkflowMessage,
} from '../../domain/chat/workflow/match-workflow';
import { playerNamesOf } from '../../domain/match-players.rules';
import type { MatchFeedbackTopic } from './match-feedback.topic';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchChatTopic = ReturnType<typeof matchChatTopic>;

/** The way from the match to its channel, and what the page tells there. */
export function matchChatTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic, feedback: MatchFeedbackTopic) {
  const chat = inject(ChatService);
  const router = inject(Router);
  const { match, language, sentences } = scene;
  const openingMatchChat = signal(false);

  const getCurrentMatchChatChannel = (): ChatChannel | undefined => scene.workflow().channel;

  const post = (channel: ChatChannel, { text, kind }: WorkflowMessage): Promise<void> =>
    chat.sendSystemMessage(channel.id, text, kind);

  /** The players whose accounts the division knows; the user's own is known in any case. */
  function participantUserIds(names: readonly string[]): string[] {
    const keys = new Set(names.map(foldText));
    const user = scene.currentUser();
    const people = [
      ...scene.members().map((member) => ({ userId: member.userId, names: matchNamesOf(member) })),
      ...(user ? [{ userId: user.id, names: [user.name] }] : []),
    ];
    const players = people.filter((person) => person.names.some((name) => keys.has(foldText(name))));
    return [...new Set(players.map(({ userId }) => userId))];
  }

  function ensureCurrentMatchChatChannel(shown: Match): ChatChannel | null {
    const league = scene.selectedLeague();
    if (!league) return null;
    const participantNames = playerNamesOf(shown).filter((name) => name.trim() !== '');
    return chat.ensureMatchChannel({
      leagueId: league.id,
      matchId: shown.id,
      title: playersLabel(shown),
      subtitle: labels.placeLabel(),
      divisionId: scene.division()?.id,
      participantNames,
      participantUserIds: participantUserIds(participantNames),
    });
  }

  /** A channel begins with what it is for. That it could not be told stops nobody. */
  async function maybePostMatchChatCreatedMessage(channel: ChatChannel, shown: Match): Promise<void> {
    if (channel.status === 'archived') return;
    try {
      await chat.persistMatchChannel(channel);
      await chat.ensureLatestMessagesForChannel(channel.id);
      if (chat.getMessagesForChannelId(channel.id).length > 0) return;
      await post(channel, matchChatCreatedMessage(language(), playersLabel(shown), slotLabel(language(), shown)));
    } catch (error) {
      console.error('Failed to begin a match channel:', error);
    }
  }

  /** The result is stored whatever becomes of its message. */
  async function maybePostWorkflowResultEventToMatchChat(
    changed: Match,
    event: 'submit' | 'conflict' | 'finalize',
  ): Promise<void> {
    try {
      const held = getCurrentMatchChatChannel();
      const channel = event === 'finalize' ? held : ensureCurrentMatchChatChannel(changed);
      if (!channel || channel.status === 'archived') return;
      if (event === 'finalize') {
        await post(channel, matchFinalizedMessage(language(), changed));
        await chat.archiveMatchChannel(channel.leagueId, changed.id, scene.currentUser()?.id);
        return;
      }
      await maybePostMatchChatCreatedMessage(channel, changed);
      await post(
        channel,
        event === 'submit'
          ? resultSubmittedMessage(language(), { writer: 'match', match: changed })
          : resultRejectedMessage(language(), 'match', changed),
      );
    } catch (error) {
      console.error('Failed to tell a result in its match channel:', error);
    }
  }

  async function openOrCreateMatchChat(): Promise<void> {
    const shown = match();
    if (!shown || openingMatchChat()) return;
    openingMatchChat.set(true);
    feedback.clearSaveFeedback();
    try {
      const held = getCurrentMatchChatChannel();
      const channel = held ?? (shown.status === 'final' ? null : ensureCurrentMatchChatChannel(shown));
      if (!channel) {
        feedback.fail(sentences().chatUnavailable);
        return;
      }
      if (!held) await maybePostMatchChatCreatedMessage(channel, shown);
      // A channel that was not known here may turn out to be an old one.
      const { status } = getCurrentMatchChatChannel() ?? channel;
      const history = status === 'archived' ? 'archived' : undefined;
      await router.navigate(['/app/chats'], { queryParams: { channelId: channel.id, history } });
    } catch (error) {
      feedback.fail((error instanceof Error && error.message) || sentences().chatUnavailable);
    } finally {
      openingMatchChat.set(false);
    }
  }

  return {
    openingMatchChat: openingMatchChat.asReadonly(),
    canShowMatchChatCard: computed(
      () => scene.canEditMatch() && (!!getCurrentMatchChatChannel() || match()?.status !== 'final') && match() !== null,
    ),
    getMatchChatOpenLabel: computed(() => {
      const channel = getCurrentMatchChatChannel();
      if (openingMatchChat()) return sentences().openingChat;
      if (!channel) return sentences().createChat;
      return channel.status === 'archived' ? sentences().viewHistory : sentences().openChat;
    }),
    post,
    getCurrentMatchChatChannel,
    ensureCurrentMatchChatChannel,
    maybePostMatchChatCreatedMessage,
    maybePostWorkflowResultEventToMatchChat,
    openOrCreateMatchChat,
  };
}
