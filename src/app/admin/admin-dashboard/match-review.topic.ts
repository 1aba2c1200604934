import type { Signal } from '@angular/core';

import type { Match } from '../../core/data/matches/match.record';
import type { AppLanguage } from '../../core/language/app-language';
import { matchFinalizedMessage, resultConfirmedMessage } from '../../domain/match-workflow/messages/match-workflow';
import { busyMatches } from '../shared/matches/busy-matches';
import { injectResultDecisions, type DecisionOutcome } from '../shared/matches/result-decisions';

/** Lets an admin confirm submitted results and close confirmed matches in the overview. */
export function matchReviewTopic(language: Signal<AppLanguage>, showResult: (outcome?: DecisionOutcome) => void) {
  const decide = injectResultDecisions(language);
  const [confirming, finalizing] = [busyMatches(), busyMatches()];
  const finalMessage = (match: Match) => matchFinalizedMessage(language(), match);

  return {
    isConfirmingMatch: (divisionId: string, matchId: string): boolean => confirming.has({ divisionId, matchId }),
    isFinalizingMatch: (divisionId: string, matchId: string): boolean => finalizing.has({ divisionId, matchId }),
    async confirmPendingMatch(divisionId: string, matchId: string): Promise<void> {
      await confirming.run({ divisionId, matchId }, async () => {
        showResult();
        const tells = (match: Match) => [resultConfirmedMessage(language(), 'dashboard', match), finalMessage(match)];
        showResult(await decide({ divisionId, matchId }, 'validate', { tells }));
      });
    },
    async finalizeConfirmedMatch(divisionId: string, matchId: string): Promise<void> {
      await finalizing.run({ divisionId, matchId }, async () => {
        showResult();
        showResult(await decide({ divisionId, matchId }, 'close', { tells: (match) => [finalMessage(match)] }));
      });
    },
  };
}
