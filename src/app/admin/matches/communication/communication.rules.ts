import type { AppLanguage } from '../../../core/language/app-language';
import { translateNumberedParts } from '../../../core/language/competition-label.rules';
import { formatMatchValidationRelativeDuration, matchSlotLabel } from '../../shared/matches/match-labels.rules';
import type { MatchReviewItem, UpcomingMatchItem } from '../lists/match-items';
import { communicationTexts } from './communication.texts';

const joined = (...parts: readonly string[]): string => parts.filter((part) => part !== '').join(' · ');
const lines = (...written: readonly string[]): string => written.filter((line) => line !== '').join('\n');

/** Date, time and court of a match: "quarta, 23/12 · 19:00 - 20:30 · Campo 1" */
export const getUpcomingMatchSlotLabel = (item: UpcomingMatchItem, language: AppLanguage): string =>
  matchSlotLabel(
    { ...item, courtName: item.courtName || communicationTexts[language].upcomingMatchCourtFallbackLabel },
    language,
  );

export const buildUpcomingMatchChatMessage = (
  item: UpcomingMatchItem,
  leagueName: string,
  language: AppLanguage,
): string =>
  lines(
    communicationTexts[language].upcomingPost,
    leagueName,
    translateNumberedParts(
      joined(getUpcomingMatchSlotLabel(item, language), item.divisionName, item.roundName),
      language,
    ),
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
    translateNumberedParts(joined(item.divisionName, item.roundName, item.courtName), language),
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
