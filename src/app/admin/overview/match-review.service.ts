import { inject, Injectable } from '@angular/core';

import type { Match } from '../../core/data/matches/match.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { matchFinalizedMessage, resultConfirmedMessage } from '../../domain/match-workflow/messages/match-workflow';
import { ActionMessagesService } from '../shared/action-messages.service';
import { busyMatches } from '../shared/matches/busy-matches';
import { injectResultDecisions } from '../shared/matches/result-decisions';

/** Lets an admin confirm submitted results and close confirmed matches in the overview. */
@Injectable()
export class MatchReviewService {
  private readonly language = inject(AppLanguageService).language;
  private readonly showResult = inject(ActionMessagesService).showResult;
  private readonly decide = injectResultDecisions(this.language);
  private readonly confirming = busyMatches();
  private readonly finalizing = busyMatches();
  private readonly finalMessage = (match: Match) => matchFinalizedMessage(this.language(), match);

  readonly isConfirmingMatch = (divisionId: string, matchId: string): boolean =>
    this.confirming.has({ divisionId, matchId });
  readonly isFinalizingMatch = (divisionId: string, matchId: string): boolean =>
    this.finalizing.has({ divisionId, matchId });

  readonly confirmPendingMatch = async (divisionId: string, matchId: string): Promise<void> => {
    await this.confirming.run({ divisionId, matchId }, async () => {
      this.showResult();
      const tells = (match: Match) => [
        resultConfirmedMessage(this.language(), 'dashboard', match),
        this.finalMessage(match),
      ];
      this.showResult(await this.decide({ divisionId, matchId }, 'validate', { tells }));
    });
  };
  readonly finalizeConfirmedMatch = async (divisionId: string, matchId: string): Promise<void> => {
    await this.finalizing.run({ divisionId, matchId }, async () => {
      this.showResult();
      const tells = (match: Match) => [this.finalMessage(match)];
      this.showResult(await this.decide({ divisionId, matchId }, 'close', { tells }));
    });
  };
}
