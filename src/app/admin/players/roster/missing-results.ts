import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { clock } from '../../../core/tools/clock';
import { isMatchReadyForResult } from '../../../domain/matches/match-time.rules';
import type { RosterMemberAnalysis } from '../../../domain/season-changes/season-roster.rules';
import { seasonExitTexts } from './season-exit.texts';

/**
 * Warns before a player's exit if past matches have no result. Results that are entered after the exit count for the
 * "Sub", even if the player took part.
 */
export function missingResultsWarning(
  language: AppLanguage,
  { displayName }: DivisionMember,
  { remainingMatches }: RosterMemberAnalysis,
): string | undefined {
  const count = remainingMatches.filter((match) => isMatchReadyForResult(match, clock.now())).length;
  return count > 0 ? seasonExitTexts[language].withoutResult(displayName, count) : undefined;
}
