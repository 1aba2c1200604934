import type { ChatSystemMessageKind } from '../../src/app/core/data/chat/chat-message-kind';
import type { ToldStep } from '../../src/app/core/data/chat/told-step.record';
import type { AppLanguage } from '../../src/app/core/language/app-language';
import { shortDateText } from '../../src/app/core/language/date-format';
import type { Match } from '../../src/app/core/data/matches/match.record';
import { mapFriendlyMatch, mapFriendlyMatchNotification } from '../../src/app/core/data/matches/friendly-match.record';
import { mapSubstituteRelease } from '../../src/app/core/data/matches/substitute-release.record';
import { mapTrainingGroup } from '../../src/app/core/data/training/training-group.record';
import { mapTrainingJoinRequest } from '../../src/app/core/data/training/training-join-request.record';
import { mapTrainingNotification } from '../../src/app/core/data/training/training-notification.record';
import { calledPairs } from '../../src/app/core/names/called-names.rules';
import { onCourtLabel } from '../../src/app/core/names/match-player-name.rules';
import { truncate } from '../../src/app/core/tools/truncate';
import { chatScoreLabel } from '../../src/app/domain/match-workflow/messages/message-parts.rules';
import { openSlotTitle } from '../../src/app/domain/match-workflow/messages/schedule-messages.rules';
import { workflowTexts } from '../../src/app/domain/match-workflow/messages/workflow.texts';
import { parseScheduledMatchDate } from '../../src/app/domain/matches/match-time.rules';
import { dayOfStart } from '../../src/app/domain/matches/match-night.rules';
import { mentionTitle } from '../../src/app/domain/notifications/chat-notifications.rules';
import { friendlyMatchPushTexts } from '../../src/app/domain/notifications/friendly-match-notifications.rules';
import { notificationTexts } from '../../src/app/domain/notifications/notification.texts';
import { buildTrainingInboxNotification } from '../../src/app/domain/notifications/training-notifications.rules';
import type { StoredDocument } from '../documents/documents';
import { text, type Fields } from '../documents/values';
import type { MatchPerson } from './match-players';
import type { PushedStep } from './push-audience';

/** The texts of a push, in the language of its receiver. */
export type PushWords = (language: AppLanguage) => { readonly title: string; readonly body: string };

export type InboxItem = Pick<StoredDocument, 'id' | 'fields'>;

const longestExcerpt = 140;
const excerptOf = (message: Fields): string =>
  truncate(text(message['text']).trim().replace(/\s+/g, ' '), longestExcerpt);

export const wordsOfMessage =
  (message: Fields, fullTitle: string, isMentioned: boolean): PushWords =>
  (language) => {
    const texts = notificationTexts[language];
    const channelTitle = calledPairs(fullTitle);
    const sender = text(message['toldByName']).trim() || text(message['senderName']).trim() || texts.someone;
    // Messages that the app posts for a user carry the user's name. Only the server's own messages have none.
    const isServer = message['kind'] === 'system' && !message['toldByName'] && sender === 'Sistema';
    const title = isServer ? channelTitle : `${sender} · ${channelTitle}`;
    return {
      title: isMentioned ? mentionTitle(language, sender, message['mentionAll'] === true) : title,
      body: excerptOf(message) || texts.openConversation,
    };
  };

const dotted = (...parts: readonly (string | undefined)[]): string => parts.filter(Boolean).join(' · ');

/** The date and time of a match, such as "sexta, 25/12 · 18:00". */
function slotOf(language: AppLanguage, date: string | undefined, time: string | undefined): string {
  const day = parseScheduledMatchDate(date, undefined);
  return dotted(day && dayOfStart(shortDateText(day, language), time, language), time);
}

/** Describes a step of a match. Admins who don't play are asked for a decision instead of an answer. */
export const wordsOfStep =
  (
    match: Match,
    { happened, ...step }: ToldStep & { readonly happened: PushedStep },
    kind: ChatSystemMessageKind | undefined,
    player: MatchPerson | undefined,
  ): PushWords =>
  (language) => {
    const [texts, told] = [notificationTexts[language], workflowTexts[language]];
    const { scheduledDate, scheduledStartTime, courtName, score, workflowMeta, rescheduleMeta } = match;
    const players = calledPairs(onCourtLabel(match));
    const result = dotted(players, chatScoreLabel(score));
    const slot = slotOf(language, scheduledDate, scheduledStartTime);
    const proposal = slotOf(
      language,
      step.date ?? rescheduleMeta?.proposedScheduledDate,
      step.startTime ?? rescheduleMeta?.proposedScheduledStartTime,
    );
    const change = texts.insteadOf(proposal, slot);
    const { playerName = texts.aPlayer, substituteName = texts.aPlayer } = step;
    const isSubstitute = player?.playerId === step.substituteId;
    const words: Record<PushedStep, readonly [title: string, body: string]> = {
      schedule_requested: player
        ? [texts.scheduleToAccept, change]
        : [told.scheduleRequestTitle, dotted(change, players)],
      schedule_approved_by_all: [texts.scheduleToValidate, dotted(change, players)],
      schedule_set: [
        openSlotTitle(language, match) ?? (kind === 'match_rescheduled' ? told.scheduleMoved : told.scheduleCompleted),
        scheduledDate ? dotted(slot, courtName, players) : players,
      ],
      schedule_rejected: [
        kind === 'announcement' ? told.scheduleWithdrawnTitle : told.rescheduleRejectedTitle,
        texts.staysOn(slot),
      ],
      result_submitted: [player ? texts.resultToConfirm : texts.resultToValidate, result],
      result_approved_by_all: [texts.resultToValidate, result],
      result_rejected: [told.resultRejectedTitle, workflowMeta?.conflictReason?.trim() || told.submitAgain],
      result_final: [told.finalResult, result],
      substitute_requested: [texts.chooseSubstitute, dotted(texts.substituteNeeded(playerName), slot)],
      substitute_assigned: isSubstitute
        ? [texts.addedAsSubstitute, dotted(slot, courtName, players)]
        : [told.substituteAssignedTitle, texts.playsFor(substituteName, playerName)],
      substitute_released: [told.substituteReleasedTitle, texts.playsNoLonger(substituteName, playerName)],
    };
    const [title, body] = words[happened];
    return { title, body };
  };

export const wordsOfFriendlyMatch =
  (item: InboxItem, match: InboxItem): PushWords =>
  (language) => {
    const notification = mapFriendlyMatchNotification(item.id, item.fields);
    if (!notification) return fallback;
    return friendlyMatchPushTexts(language, notification, mapFriendlyMatch(match.id, match.fields) ?? null);
  };

export const wordsOfRelease =
  (item: InboxItem): PushWords =>
  (language) => {
    const release = mapSubstituteRelease(item.id, item.fields);
    if (!release) return fallback;
    const slot = slotOf(language, release.scheduledDate, release.scheduledStartTime);
    const title = notificationTexts[language].playsNoLongerFor(release.replacedPlayerName);
    return { title, body: dotted(slot, calledPairs(release.players)) };
  };

export const wordsOfTraining =
  (item: InboxItem, request: InboxItem, group: InboxItem | undefined): PushWords =>
  (language) => {
    const notification = mapTrainingNotification(item.id, item.fields);
    if (!notification) return fallback;
    return buildTrainingInboxNotification(
      language,
      notification,
      group && mapTrainingGroup(group.id, group.fields),
      mapTrainingJoinRequest(request.id, request.fields),
    );
  };

const fallback = { title: 'Tovalo', body: '' };
