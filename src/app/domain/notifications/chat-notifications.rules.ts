/*
 * Turns chat messages into notifications: mentions directly, and system messages by finding the
 * request they opened in `MatchChannel.requests`. The step of the message picks the builder, but
 * the current state of the request and the viewer's rights decide whether a notification results,
 * so an old message yields nothing once its request is closed. What is found gets its look, id and
 * channel in one shared function. `requests` must be derived from the same messages, since the two
 * are matched by message id.
 */
import type { AppLanguage } from '../../core/language/app-language';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { MatchRequests } from '../match-workflow/requests/match-requests.rules';
import { calledPairs } from '../../core/names/called-names.rules';
import { truncate } from '../../core/tools/truncate';
import { isAssignedToViewer } from '../match-workflow/requests/substitute-requests.rules';
import { lookOf, type AppNotificationKind, type FoundNotification } from './app-notification';
import { notificationTexts } from './notification.texts';

export interface MatchChannel {
  readonly channel: ChatChannel;
  readonly requests: MatchRequests;
}

type Words = Pick<FoundNotification, 'title' | 'body'>;

/**
 * The id joins kind, channel and message. When `approve_schedule` becomes `validate_schedule` for
 * a viewer, the id changes too, so a read or deleted mark on the first doesn't cover the second.
 * An empty `createdAt` falls back to `sentAt`.
 */
const createAppNotification = (
  kind: AppNotificationKind,
  channel: ChatChannel,
  message: ChatMessage,
  words: Words,
): FoundNotification => ({
  ...lookOf(kind),
  ...words,
  id: `${kind}:${channel.id}:${message.id}`,
  meta: calledPairs(channel.title),
  channelId: channel.id,
  messageId: message.id,
  createdAt: message.createdAt || message.sentAt,
});

const longestExcerpt = 140;

/**
 * White space is collapsed before measuring. 140 characters stay whole, while 141 are cut to 137
 * plus the ellipsis. Blank text gives an empty string, for which the caller puts its own words.
 */
function excerptOf(text: string): string {
  const line = text.trim().replace(/\s+/g, ' ');
  return line.length > longestExcerpt ? `${truncate(line, longestExcerpt - 3)}…` : line;
}

/** The title of a mention, in the list of notifications and in a push. */
export function mentionTitle(language: AppLanguage, sender: string, isForAll = false): string {
  const texts = notificationTexts[language];
  // A sender name of only spaces becomes `someone`.
  return (isForAll ? texts.mentionedAll : texts.mentionedYou)(sender.trim() || texts.someone);
}

export function buildChatMentionNotification(
  language: AppLanguage,
  channel: ChatChannel,
  message: ChatMessage,
): FoundNotification {
  return createAppNotification('chat_mention', channel, message, {
    title: mentionTitle(language, message.senderName, message.mentionAll),
    body: excerptOf(message.text) || notificationTexts[language].openConversation,
  });
}

/** The notification for a system message in a match channel; undefined if the user has nothing to do or to know. */
export function buildAppNotificationForMessage(
  language: AppLanguage,
  place: MatchChannel,
  message: ChatMessage,
): FoundNotification | undefined {
  switch (message.step?.happened) {
    case 'schedule_requested':
      return buildScheduleNotification(language, place, message);
    case 'result_submitted':
      return buildResultNotification(language, place, message);
    case 'substitute_requested':
      return buildSubstituteNotification(language, place, message);
    case 'substitute_assigned':
      return buildSubstituteAssignedToMeNotification(language, place, message);
    default:
      return undefined;
  }
}

function buildScheduleNotification(
  language: AppLanguage,
  { channel, requests }: MatchChannel,
  message: ChatMessage,
): FoundNotification | undefined {
  const texts = notificationTexts[language];
  const request = requests.schedule.find(({ messageId }) => messageId === message.id);
  if (!request?.isOpen) return undefined;
  const { approvals, required } = request;
  // Comes before `canApprove`: with 3 of 3 approvals, a viewer who runs matches gets the task to
  // validate; with 2 of 3, only what `canApprove` allows.
  if (requests.scene.viewer?.rights.runsMatches && approvals >= required) {
    return createAppNotification('validate_schedule', channel, message, {
      title: texts.scheduleToValidate,
      body: texts.allApprovals(approvals, required),
    });
  }
  if (!request.canApprove) return undefined;
  return createAppNotification('approve_schedule', channel, message, {
    title: texts.scheduleToAccept,
    body: texts.approvals(approvals, required),
  });
}

function buildResultNotification(
  language: AppLanguage,
  { channel, requests: { scene, result } }: MatchChannel,
  message: ChatMessage,
): FoundNotification | undefined {
  const texts = notificationTexts[language];
  // `requests` holds one result at most, so a message about another submission stops here, as does
  // a missing result.
  if (result?.messageId !== message.id) return undefined;
  const { approvers, required } = result;
  if (scene.viewer?.rights.decidesResults && approvers.length >= required) {
    return createAppNotification('validate_result', channel, message, {
      title: texts.resultToValidate,
      body: texts.allApprovals(approvers.length, required),
    });
  }
  // If the match is loaded, `buildMatchStateNotifications` creates this notification instead.
  if (!result.canApprove || scene.match) return undefined;
  return createAppNotification('approve_result', channel, message, {
    title: texts.resultToAccept,
    body: texts.approvals(approvers.length, required),
  });
}

function buildSubstituteNotification(
  language: AppLanguage,
  { channel, requests }: MatchChannel,
  message: ChatMessage,
): FoundNotification | undefined {
  const texts = notificationTexts[language];
  const request = requests.substitutes.find(({ messageId }) => messageId === message.id);
  if (!request || request.isAssigned || request.isOver) return undefined;
  const { requester, partner, isAsked, isForAnother } = request;
  // Viewers who choose players get the watch entry even if they are asked themselves; `isAsked`
  // then only changes the title. If this came second, they would get `assign_substitute` instead.
  if (requests.scene.viewer?.rights.choosesPlayers) {
    return createAppNotification('admin_substitute_watch', channel, message, {
      title: isAsked ? texts.chooseSubstitute : texts.openSubstituteRequest,
      body: (isForAnother ? texts.substituteNeeded : texts.substituteOpen)(requester || texts.aPlayer, partner),
    });
  }
  if (!isAsked) return undefined;
  // Without a requester's name, the body falls back to a sentence that needs none.
  return createAppNotification('assign_substitute', channel, message, {
    title: texts.chooseSubstitute,
    body: requester
      ? (isForAnother ? texts.substituteNeeded : texts.substituteRequested)(requester)
      : texts.chooseEligible,
  });
}

function buildSubstituteAssignedToMeNotification(
  language: AppLanguage,
  { channel, requests: { scene } }: MatchChannel,
  message: ChatMessage,
): FoundNotification | undefined {
  // Looks up no request: the scene and the message itself tell whether the viewer is the
  // substitute.
  if (!isAssignedToViewer(scene, message)) return undefined;
  const texts = notificationTexts[language];
  return createAppNotification('substitute_assigned_to_me', channel, message, {
    title: texts.addedAsSubstitute,
    body: texts.followDetails,
  });
}
