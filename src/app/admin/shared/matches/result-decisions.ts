import { inject, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { Match } from '../../../core/data/matches/match.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { onCourtFor } from '../../../core/names/match-player-name.rules';
import { withPlayers } from '../../../core/names/match-seats.rules';
import type { MatchReference } from '../../../domain/matches/match-changes.rules';
import { scoreLabel } from '../../../domain/match-workflow/messages/match-workflow';
import { MatchStepsService, type ResultDecision } from '../../../domain/match-workflow/match-steps.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import { injectMatchQuestions } from '../../../shared/match-questions';
import { winnersLine } from '../../../shared/winners.texts';
import { buildAdminMatchPlayersLabel } from './match-labels.rules';
import { injectResultApprovals } from './result-approvals';
import { resultDecisionTexts, type DecisionWords } from './result-decision.texts';

/** The match with substitutes in place of the players they replace, for messages. */
export const asPlayed = (match: Match): Match => withPlayers(match, (player) => onCourtFor(match, player));

const decidedFrom = { validate: 'submitted', reject: 'submitted', resolve: 'conflict', close: 'confirmed' } as const;
export type AdminDecision = keyof typeof decidedFrom;

interface DecisionDetails extends Pick<ResultDecision, 'note' | 'tells'> {
  /** The match as the admin saw it, if a dialog came before the decision. */
  readonly seen?: Match;
  readonly channelFor?: (match: Match) => ResultDecision['channel'];
}

export type DecisionOutcome =
  { readonly message: string; readonly error?: undefined } | { readonly message?: undefined; readonly error: string };

/** The message of a question about a result: `before`, then the players, the score and the winners. */
export function resultQuestion(language: AppLanguage, before: string, players: string, score: Match['score']) {
  const boldLines = [
    resultDecisionTexts[language].resultLine(scoreLabel(score)),
    winnersLine(language, players, score),
  ].filter(Boolean);
  return { message: [before, players, ...boldLines].join('\n'), boldLines };
}

/**
 * Returns a function that applies an admin's decision on a result, for the overview and the matches section. It asks
 * first if the decision needs a confirmation, and returns undefined if the admin cancels.
 */
export function injectResultDecisions(language: () => AppLanguage) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const people = inject(MatchPeopleService);
  const questions = injectMatchQuestions();
  const approvalsOf = injectResultApprovals();
  const playersLabel = (match: Match) => buildAdminMatchPlayersLabel(people.withNamesOfNow(match));

  function mayDecide(match: Match, decision: AdminDecision): Promise<boolean> | true {
    if (decision === 'reject') return true;
    const isAgreed = (approvalsOf({ ...match, matchId: match.id })?.approvals ?? 0) > 0;
    if (decision === 'validate' && isAgreed) return questions.mayBeFinal(match, language());
    const texts = resultDecisionTexts[language()];
    const { heading, follows, confirm } = texts.questions[decision];
    const about = resultQuestion(language(), follows, playersLabel(match), match.score);
    return questions.mayBeFinal(match, language(), { heading, ...about, confirm, cancel: texts.cancel });
  }

  return async function decide(
    { divisionId, matchId }: MatchReference,
    decision: AdminDecision,
    { seen, note, tells, channelFor }: DecisionDetails,
  ): Promise<DecisionOutcome | undefined> {
    const texts = resultDecisionTexts[language()];
    const words: DecisionWords = texts[decision];
    const loaded = () => untracked(() => matches.getMatchById(divisionId, matchId));
    const shown = seen ?? loaded();
    try {
      if (shown?.status === decidedFrom[decision] && !(await mayDecide(shown, decision))) return undefined;
      const match = loaded();
      if (!shown || !match) return { error: texts.notFound };
      if (match.status !== decidedFrom[decision]) return { error: words[match.status] ?? words.other };
      // Without sets, there is no result to accept. Pass an empty score, so that its validation reports this.
      const score = decision === 'reject' || match.score?.length ? undefined : [];
      const decided = await steps.decideResult({
        match: shown,
        decision,
        score,
        note,
        tells: (changed) => tells(asPlayed(changed)),
        channel: channelFor?.(match),
      });
      return { message: words.success(playersLabel(decided)) };
    } catch (failure) {
      return { error: failureText(failure, words.error) };
    }
  };
}
