import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { AppLanguage } from '../../core/language/app-language';
import { clockText, dateFormat, dayInNumbers } from '../../core/language/date-format';
import type { ChatTexts } from './texts/chat.texts';

type DayTexts = Pick<ChatTexts, 'today' | 'yesterday' | 'unknownDate'>;
type TimedMessage = Pick<ChatMessage, 'id' | 'createdAt' | 'sentAt'>;

const dayOfAnyYear = { weekday: 'short', day: '2-digit', month: '2-digit', year: 'numeric' } as const;

const dateOf = (text: string): Date | undefined => {
  const date = new Date(text);
  return Number.isNaN(date.getTime()) ? undefined : date;
};

const isSameLocalDate = (a: Date, b: Date): boolean =>
  a.getFullYear() === b.getFullYear() && a.getMonth() === b.getMonth() && a.getDate() === b.getDate();

const dayAfter = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** Returns "Hoje", "Ontem", or undefined for any other day. */
function nearDay(date: Date, now: Date, texts: DayTexts): string | undefined {
  if (isSameLocalDate(date, now)) return texts.today;
  return isSameLocalDate(date, dayAfter(now, -1)) ? texts.yesterday : undefined;
}

/** Formats a time for the list of channels, such as "Hoje · 20:44". Returns a text that is not a date unchanged. */
export function formatShortDate(text: string, now: Date, texts: DayTexts): string {
  const date = dateOf(text.trim());
  if (!date) return text.trim();
  return `${nearDay(date, now, texts) ?? dayInNumbers(date)} · ${clockText(date)}`;
}

const getMessageDate = ({ createdAt, sentAt }: TimedMessage): Date | undefined => dateOf(createdAt || sentAt);

/** Messages with the same key share a date divider. The key is the local day, or the stored text if it is no date. */
export function getMessageDateKey(message: TimedMessage): string {
  const date = getMessageDate(message);
  if (!date) return message.createdAt || message.sentAt || message.id;
  return [date.getFullYear(), date.getMonth(), date.getDate()].join('-');
}

export function getMessageDateDividerLabel(
  message: TimedMessage,
  now: Date,
  language: AppLanguage,
  texts: DayTexts,
): string {
  const date = getMessageDate(message);
  if (!date) return texts.unknownDate;
  return nearDay(date, now, texts) ?? dateFormat(language, dayOfAnyYear).format(date);
}

export function getMessageTimeLabel(message: TimedMessage): string {
  const date = getMessageDate(message);
  return date ? clockText(date) : '';
}
