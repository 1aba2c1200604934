import { effect, inject, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { known } from '../core/data/live-records';
import type { AppLanguage } from '../core/language/app-language';
import { getLeagueIdFromDivisionId } from '../core/names/competition-id.rules';
import { LeagueContextService } from '../core/selection/league-context.service';
import type { Unsent } from '../core/session/outbox';
import { chatScoreLabel } from '../domain/match-workflow/messages/message-parts.rules';
import { SentResultsService } from '../domain/match-workflow/sent-results.service';
import { sentResultsTexts } from '../domain/match-workflow/sent-results.texts';
import { MatchResultFlowService, type SentResult } from '../domain/matches/match-result-flow.service';
import { MatchService } from '../domain/matches/match.service';
import { DialogsService } from '../shared/dialogs.service';

/** Sends the submitted results that are not stored yet, and tells the user about each one that is refused. */
export function followSentResults(language: Signal<AppLanguage>): void {
  const router = inject(Router);
  const dialogs = inject(DialogsService);
  const matches = inject(MatchService);
  const results = inject(MatchResultFlowService);
  const leagues = inject(LeagueContextService);
  const told = new Set<number>();
  // This service sends them as soon as it exists.
  inject(SentResultsService);

  async function isDeleted({ id, divisionId }: SentResult['match']): Promise<boolean> {
    await matches.refreshDivisionMatches(divisionId);
    return known(matches.answerForDivision(divisionId))?.every((match) => match.id !== id) ?? false;
  }

  async function tell({ match, score }: SentResult, refusal: string): Promise<void> {
    const texts = sentResultsTexts[language()];
    const question = { heading: texts.notSent, message: texts.refused(refusal, chatScoreLabel(score)) };
    if (await isDeleted(match)) {
      await dialogs.confirm({ ...question, confirm: texts.close });
      return results.clearOverride(match.id);
    }
    const isWanted = await dialogs.confirm({ ...question, confirm: texts.seeMatch, cancel: texts.later });
    if (!isWanted) return;
    // The match page only shows matches of the open league.
    leagues.selectLeagueById(getLeagueIdFromDivisionId(match.divisionId));
    await router.navigate(['/app/league/division', match.divisionId, 'match', match.id]);
  }
  /** The page of the match shows the reason itself. */
  const isShown = ({ match }: Unsent<SentResult>) => router.url.includes(`/match/${match.id}`);

  effect(() => {
    for (const entry of results.unsent.sent()) {
      const { sentAt, refusal } = entry;
      if (refusal === undefined || told.has(sentAt) || isShown(entry)) continue;
      told.add(sentAt);
      void untracked(() => tell(entry, refusal));
    }
  });
}
