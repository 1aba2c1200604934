import { inject, signal, untracked, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { Match } from '../../core/data/matches/match.record';
import type { AppLanguage } from '../../core/language/app-language';
import { matchFinalizedMessage, resultConfirmedMessage } from '../../domain/chat/workflow/match-workflow';
import { MatchStepsService, type ResultDecision } from '../../domain/matches/match-steps.service';
import { MatchService } from '../../domain/matches/match.service';
import { buildAdminMatchPlayersLabel } from '../shared/matches/match-labels.rules';
import { matchReviewTexts } from './match-review.texts';

type Outcome = { readonly message: string } | { readonly error: string };

interface Review {
  readonly action: 'confirm' | 'finalize';
  readonly decision: ResultDecision['decision'];
  readonly from: Match['status'];
  readonly tells: ResultDecision['tells'];
}

/** Confirms submitted results and closes confirmed matches, straight from the overview. */
export function matchReviewTopic(language: Signal<AppLanguage>, tell: (outcome?: Outcome) => void) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);

  const tellsFinal = (match: Match) => matchFinalizedMessage(language(), match);
  const confirmation = reviewOf({
    action: 'confirm',
    decision: 'validate',
    from: 'submitted',
    tells: (match) => [resultConfirmedMessage(language(), 'dashboard', match), tellsFinal(match)],
  });
  const finalization = reviewOf({
    action: 'finalize',
    decision: 'close',
    from: 'confirmed',
    tells: (match) => [tellsFinal(match)],
  });

  function reviewOf({ action, decision, from, tells }: Review) {
    const busy = signal<ReadonlySet<string>>(new Set());
    const keyOf = (divisionId: string, matchId: string) => `${divisionId}:${matchId}`;

    async function decide(divisionId: string, matchId: string): Promise<Outcome> {
      const texts = matchReviewTexts[language()];
      const { refused, refusedOtherwise, failed, done } = texts[action];
      const match = untracked(() => matches.getMatchById(divisionId, matchId));
      if (!match) return { error: texts.missing };
      if (match.status !== from) return { error: refused[match.status] ?? refusedOtherwise };
      try {
        // Without any set there is nothing to confirm: the check of a typed result says so.
        const score = match.score?.length ? undefined : [];
        const decided = await steps.decideResult({ match, decision, score, tells });
        return { message: done(buildAdminMatchPlayersLabel(decided)) };
      } catch (failure) {
        return { error: failureText(failure, failed) };
      }
    }

    return {
      isRunning: (divisionId: string, matchId: string): boolean => busy().has(keyOf(divisionId, matchId)),
      async run(divisionId: string, matchId: string): Promise<void> {
        const key = keyOf(divisionId, matchId);
        if (busy().has(key)) return;
        busy.update((keys) => new Set([...keys, key]));
        tell();
        tell(await decide(divisionId, matchId));
        busy.update((keys) => new Set([...keys].filter((other) => other !== key)));
      },
    };
  }

  return {
    isConfirmingMatch: confirmation.isRunning,
    isFinalizingMatch: finalization.isRunning,
    confirmPendingMatch: confirmation.run,
    finalizeConfirmedMatch: finalization.run,
  };
}
