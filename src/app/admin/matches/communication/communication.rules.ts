import type { AppLanguage } from '../../../core/language/app-language';
import { dateFormat } from '../../../core/language/date-format';
import { parseScheduledMatchDate } from '../../../domain/matches/match-time.rules';
import { formatMatchValidationRelativeDuration } from '../../shared/matches/match-labels.rules';
import type { MatchReviewItem, UpcomingMatchItem } from '../lists/match-items';
import { communicationTexts } from './communication.texts';

const joined = (...parts: readonly string[]): string => parts.filter((part) => part !== '').join(' · ');
const lines = (...written: readonly string[]): string => written.filter((line) => line !== '').join('\n');

function dateLabel(date: string | undefined, language: AppLanguage): string {
  const day = parseScheduledMatchDate(date, undefined);
  return day ? dateFormat(language, { weekday: 'short', day: '2-digit', month: '2-digit' }).format(day) : date || '—';
}

/** "qua, 23/12 · 19:00 - 20:30 · Campo 1" */
export function getUpcomingMatchSlotLabel(item: UpcomingMatchItem, language: AppLanguage): string {
  const { scheduledStartTime: start = '', scheduledEndTime: end = '' } = item;
  return joined(
    dateLabel(item.scheduledDate, language),
    start && end ? `${start} - ${end}` : start,
    item.courtName || communicationTexts[language].upcomingMatchCourtFallbackLabel,
  );
}

export const buildUpcomingMatchChatMessage = (
  item: UpcomingMatchItem,
  leagueName: string,
  language: AppLanguage,
): string =>
  lines(
    communicationTexts[language].upcomingPost,
    leagueName,
    joined(getUpcomingMatchSlotLabel(item, language), item.divisionName, item.roundName),
    item.playersLabel,
  );

export function buildFinalizedMatchChatMessage(
  item: MatchReviewItem,
  leagueName: string,
  language: AppLanguage,
): string {
  const texts = communicationTexts[language];
  return lines(
    texts.resultPost,
    leagueName,
    item.playersLabel,
    texts.resultLine(item.scoreLabel),
    joined(item.divisionName, item.roundName, item.courtName),
  );
}

export function getFinalizedMatchTrackingAgeLabel(
  { finalizedAt }: MatchReviewItem,
  now: Date,
  language: AppLanguage,
): string {
  const texts = communicationTexts[language];
  return finalizedAt
    ? texts.finalizedAgo(formatMatchValidationRelativeDuration(finalizedAt, now, language))
    : texts.finalizedWithoutDate;
}
