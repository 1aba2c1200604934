import type { ChatMessageReport, ChatMessageReportStatus } from '../../../core/data/chat/chat-message-report.record';
import type { ChatModerationLog } from '../../../core/data/chat/chat-moderation-log.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { byWhomAndWhen, formatTimestamp } from '../../shared/timestamps.rules';
import type { ModerationTexts } from './moderation.texts';

interface Fact {
  readonly label: string;
  readonly value: string;
}

/** A reported or deleted message, as the lists and its details show it. */
export interface ModeratedMessage {
  readonly id: string;
  readonly preview: string;
  readonly time: string;
  /** Shown below the message in the list. */
  readonly summary: readonly Fact[];
  readonly facts: readonly Fact[];
}

export interface AdminChatReportListItem extends ModeratedMessage {
  readonly status: ChatMessageReportStatus;
  /** Opens the message in the chats. Undefined if the admin cannot read its channel. */
  readonly link?: { readonly channelId: string; readonly messageId: string };
}

interface Surroundings {
  readonly texts: ModerationTexts;
  readonly language: AppLanguage;
  readonly titleOf: (channelId: string) => string;
  readonly canRead: (channelId: string) => boolean;
}

const unknownUser = 'Utilizador';

export function mapAdminChatReportListItem(
  report: ChatMessageReport,
  { texts, language, titleOf, canRead }: Surroundings,
): AdminChatReportListItem {
  const { detail, statuses } = texts;
  const { status, channelId, messageId, reviewedByName, reviewedAt } = report;
  const reporter = { label: texts.reportedBy, value: report.reportedByName || unknownUser };
  const channel = { label: detail.channel, value: titleOf(channelId) };
  const state = { label: detail.status, value: statuses[status] };
  return {
    id: report.id,
    status,
    ...(canRead(channelId) && { link: { channelId, messageId } }),
    preview: report.messageTextPreview || texts.noText,
    time: formatTimestamp(report.createdAt, language),
    summary: [reporter, status === 'open' ? channel : state],
    facts: [
      reporter,
      { label: detail.sender, value: report.messageSenderName || unknownUser },
      channel,
      { label: detail.reason, value: getAdminChatReportReasonValueLabel(report.reason, texts) },
      state,
      ...(reviewedByName
        ? [{ label: detail.reviewedBy, value: byWhomAndWhen(reviewedByName, reviewedAt, language) }]
        : []),
    ],
  };
}

/** The text of a report's reason, which is stored as a code or as free text. */
const getAdminChatReportReasonValueLabel = (reason: string, { reportedByPlayer, detail }: ModerationTexts): string =>
  reason.trim().toLowerCase() === 'reported_message' ? reportedByPlayer : reason || detail.reason;

export function mapAdminChatDeletedLogItem(
  log: ChatModerationLog,
  { texts, language, titleOf }: Surroundings,
): ModeratedMessage {
  const { detail } = texts;
  const time = formatTimestamp(log.deletedAt, language);
  const deleter = { label: texts.deletedBy, value: log.deletedByName };
  const channel = { label: detail.channel, value: titleOf(log.channelId) };
  return {
    id: log.id,
    preview: log.messageTextPreview || texts.noText,
    time,
    summary: [deleter, channel],
    facts: [
      deleter,
      { label: detail.sender, value: log.messageSenderName },
      channel,
      { label: detail.deletion, value: time },
      ...(log.hadAttachment ? [{ label: detail.attachment, value: log.attachmentName ?? detail.attachment }] : []),
    ],
  };
}
