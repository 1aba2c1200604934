import type { AppLanguage } from '../../core/language/app-language';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import {
  assignedSubstituteName,
  keysOf,
  requestState,
  shareKey,
  substituteRequestState,
  type WorkflowScene,
} from '../../domain/match-workflow/messages/read-workflow';
import { lookOf, type AppNotificationKind, type FoundNotification } from './app-notification';
import { notificationTexts } from './notification.texts';

/** The channel as the inbox reads it. */
export type ChannelScene = WorkflowScene & { readonly channel: ChatChannel };

type Words = Pick<FoundNotification, 'title' | 'body'>;

const createAppNotification = (
  kind: AppNotificationKind,
  channel: ChatChannel,
  message: ChatMessage,
  words: Words,
): FoundNotification => ({
  ...lookOf(kind),
  ...words,
  id: `${kind}:${channel.id}:${message.id}`,
  meta: channel.title,
  channelId: channel.id,
  messageId: message.id,
  createdAt: message.createdAt || message.sentAt,
});

const longestExcerpt = 140;

function excerptOf(text: string): string {
  const line = text.trim().replace(/\s+/g, ' ');
  return line.length > longestExcerpt ? `${line.slice(0, longestExcerpt - 3)}…` : line;
}

/** For a message that mentions the user. */
export function buildChatMentionNotification(
  language: AppLanguage,
  channel: ChatChannel,
  message: ChatMessage,
): FoundNotification {
  const texts = notificationTexts[language];
  const sender = message.senderName.trim() || texts.someone;
  return createAppNotification('chat_mention', channel, message, {
    title: message.mentionAll ? texts.mentionedAll(sender) : texts.mentionedYou(sender),
    body: excerptOf(message.text) || texts.openConversation,
  });
}

/** What a match's system message asks of the viewer, if anything still. */
export function buildAppNotificationForMessage(
  language: AppLanguage,
  scene: ChannelScene,
  message: ChatMessage,
): FoundNotification | undefined {
  switch (message.systemKind) {
    case 'reschedule_requested':
    case 'match_result_submitted':
      return buildRequestNotification(language, scene, message);
    case 'substitute_requested':
      return buildSubstituteNotification(language, scene, message);
    case 'substitute_assigned':
      return buildSubstituteAssignedToMeNotification(language, scene, message);
    default:
      return undefined;
  }
}

function buildRequestNotification(
  language: AppLanguage,
  scene: ChannelScene,
  message: ChatMessage,
): FoundNotification | undefined {
  const texts = notificationTexts[language];
  const isResult = message.systemKind === 'match_result_submitted';
  const { closed, approvals, required, canApprove } = requestState(scene, message);
  if (closed) return undefined;
  if (scene.viewer?.isAdmin) {
    if (approvals < required) return undefined;
    return createAppNotification(isResult ? 'validate_result' : 'validate_schedule', scene.channel, message, {
      title: isResult ? texts.resultToValidate : texts.scheduleToValidate,
      body: texts.allApprovals(approvals, required),
    });
  }
  // A result that stands on the match is asked for there, once.
  const isAskedElsewhere = isResult && scene.match?.status === 'submitted';
  if (!canApprove || isAskedElsewhere) return undefined;
  return createAppNotification(isResult ? 'approve_result' : 'approve_schedule', scene.channel, message, {
    title: isResult ? texts.resultToAccept : texts.scheduleToAccept,
    body: texts.approvals(approvals, required),
  });
}

function buildSubstituteNotification(
  language: AppLanguage,
  scene: ChannelScene,
  message: ChatMessage,
): FoundNotification | undefined {
  const texts = notificationTexts[language];
  const { requester, partner, isAssigned, canAssign } = substituteRequestState(scene, message);
  if (isAssigned) return undefined;
  if (scene.viewer?.isAdmin) {
    return createAppNotification('admin_substitute_watch', scene.channel, message, {
      title: texts.openSubstituteRequest,
      body: texts.substituteOpen(requester || texts.aPlayer, partner),
    });
  }
  if (!canAssign) return undefined;
  return createAppNotification('assign_substitute', scene.channel, message, {
    title: texts.chooseSubstitute,
    body: requester ? texts.substituteRequested(requester) : texts.chooseEligible,
  });
}

function buildSubstituteAssignedToMeNotification(
  language: AppLanguage,
  scene: ChannelScene,
  message: ChatMessage,
): FoundNotification | undefined {
  const substitute = keysOf(scene, [assignedSubstituteName(message.text)]);
  if (!shareKey(substitute, keysOf(scene, scene.viewer?.names))) return undefined;
  const texts = notificationTexts[language];
  return createAppNotification('substitute_assigned_to_me', scene.channel, message, {
    title: texts.addedAsSubstitute,
    body: texts.followDetails,
  });
}
