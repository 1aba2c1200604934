import type { AppLanguage } from '../../core/language/app-language';
import {
  writtenStartOf,
  type FriendlyMatch,
  type FriendlyMatchNotification,
  type FriendlyMatchNotificationKind,
} from '../../core/data/matches/friendly-match.record';
import { timeOf } from '../../core/language/text-order';
import { lookOf, type FoundNotification } from './app-notification';
import { notificationTexts } from './notification.texts';

/** Whether the notification is still of use: until the match starts, or is cancelled. `match` is null if not loaded. */
export function isFriendlyMatchAhead(
  { kind, forgetAt }: FriendlyMatchNotification,
  match: FriendlyMatch | null,
  now: Date,
): boolean {
  if (match?.status === 'cancelled' && kind !== 'open_match_cancelled') return false;
  const start = match?.startsAt ?? forgetAt;
  return !start || timeOf(start) > now.getTime();
}

/** The list entry for a stored notification about a friendly match. `match` is null if the match isn't loaded. */
export function buildFriendlyMatchInboxNotification(
  language: AppLanguage,
  notification: FriendlyMatchNotification,
  match: FriendlyMatch | null,
): FoundNotification {
  const { kind, matchType, leagueId, channelId, messageId, createdAt, userId, senderUserId } = notification;
  const texts = notificationTexts[language];
  const isEvent = matchType === 'event';
  const what = isEvent ? texts.event : texts.friendlyMatch;
  const titles: Record<FriendlyMatchNotificationKind, string> = {
    open_match_created: texts.created(notification.senderName, what),
    open_match_joined: texts.joined(notification.senderName, what),
    // The server has removed the user, for example because they have left the league.
    open_match_left: senderUserId === userId ? texts.lostPlace(what) : texts.left(notification.senderName, what),
    open_match_cancelled: texts.cancelled(capitalized(what)),
  };
  const title = titles[kind];
  return {
    ...lookOf(kind),
    ...(kind === 'open_match_created' && isEvent && { icon: '🎟️' }),
    id: `friendly:${notification.id}`,
    title,
    body: getFriendlyMatchNotificationBody(language, notification, title, match),
    meta: notification.channelTitle,
    leagueId,
    channelId,
    messageId,
    createdAt,
  };
}

/** The texts of a push. Its text says when the match is, where the list of notifications repeats the title. */
export function friendlyMatchPushTexts(
  language: AppLanguage,
  notification: FriendlyMatchNotification,
  match: FriendlyMatch | null,
): Pick<FoundNotification, 'title' | 'body'> {
  const { title, body } = buildFriendlyMatchInboxNotification(language, notification, match);
  if (!match || !body.startsWith(title)) return { title, body };
  const taken = takenPlacesIn(notification.preview);
  const places = taken && notificationTexts[language].players(taken);
  return { title, body: [startLabel(language, match), places].filter(Boolean).join(' · ') };
}

const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** "3/4" in "Sat · 3 / 4"; empty if there is none. */
function takenPlacesIn(preview: string): string {
  const [, taken, places] = /(?:^|[^\p{L}\p{N}_])(\d+)\s*\/\s*(\d+)(?![\p{L}\p{N}_])/u.exec(preview) ?? [];
  return taken ? `${taken}/${places}` : '';
}

function getFriendlyMatchNotificationBody(
  language: AppLanguage,
  { kind, matchType, preview, userId, senderUserId, forgetAt }: FriendlyMatchNotification,
  title: string,
  match: FriendlyMatch | null,
): string {
  const texts = notificationTexts[language];
  if (kind === 'open_match_joined' || (kind === 'open_match_left' && senderUserId !== userId)) {
    const taken = takenPlacesIn(preview);
    return `${title}${taken && ` · ${taken}`}.`;
  }
  if (match) return [startLabel(language, match), texts.players(match.capacity), match.level.toUpperCase()].join(' · ');
  if (kind === 'open_match_cancelled' || kind === 'open_match_left')
    return forgetAt ? timeLabel(language, forgetAt) : `${title}.`;
  return texts.available(capitalized(matchType === 'event' ? texts.event : texts.friendlyMatch));
}

/** Older matches only have a UTC time. Push messages use this code on the server, without the club's time zone. */
const startLabel = (language: AppLanguage, match: FriendlyMatch): string =>
  timeLabel(language, writtenStartOf(match), match.localStart ? undefined : 'Europe/Lisbon');

const timeLabel = (language: AppLanguage, time: string, timeZone?: string): string =>
  new Date(time).toLocaleString(language, {
    day: '2-digit',
    month: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    timeZone,
  });
