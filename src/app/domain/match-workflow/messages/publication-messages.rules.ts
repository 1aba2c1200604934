import type { AppLanguage } from '../../../core/language/app-language';
import { translateCourtLabel } from '../../../core/language/competition-label.rules';
import type { Match } from '../../../core/data/matches/match.record';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import { currentSlotLabel } from './current-slot.rules';
import { scoreLabel } from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

/** The text that publishes a match or its result. `place` names the division and the round as the page shows them. */
export function matchPublicationText(
  language: AppLanguage,
  kind: 'upcoming' | 'result',
  match: Match,
  { leagueName, place }: { readonly leagueName?: string; readonly place: string },
): string {
  const texts = workflowTexts[language];
  const league = leagueName || 'Tovalo';
  const lines =
    kind === 'result'
      ? [
          `✅ ${texts.finalResult}`,
          league,
          onCourtLabel(match),
          texts.result(scoreLabel(match.score)),
          [place, translateCourtLabel(match.courtName, language)].filter(Boolean).join(' · '),
        ]
      : [`📅 ${texts.upcomingMatch}`, league, currentSlotLabel(language, match), place, onCourtLabel(match)];
  return lines.join('\n');
}
