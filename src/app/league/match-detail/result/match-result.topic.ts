import { computed, effect, inject, signal } from '@angular/core';

import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import { numberIn } from '../../../core/tools/typed-number';
import { matchFinalizedMessage, resultRejectedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import { matchRefusals } from '../../../domain/matches/match-refusal.texts';
import { MatchResultFlowService } from '../../../domain/matches/match-result-flow.service';
import type { TeamSide } from '../../../domain/matches/match-score.rules';
import { MatchStepsService } from '../../../domain/match-workflow/match-steps.service';
import {
  substitutesToChoose,
  type SubstituteToChoose,
} from '../../../domain/match-workflow/requests/substitute-requests.rules';
import { SentResultsService } from '../../../domain/match-workflow/sent-results.service';
import { sentResultsTexts } from '../../../domain/match-workflow/sent-results.texts';
import { MatchService } from '../../../domain/matches/match.service';
import { isSameScore } from '../../../domain/matches/result-changes.rules';
import { injectMatchQuestions } from '../../../shared/match-questions';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { typedValue } from '../typed-value';
import { compactScoreLabel, setIndexesFor, withoutOpenSets } from './set-scores.rules';

export type ResultAction = 'submit' | 'confirm' | 'finalize' | 'conflict';

export type MatchResultTopic = ReturnType<typeof matchResultTopic>;

/** The result that the user types. The device keeps it until the server has stored it. */
export function matchResultTopic(scene: MatchSceneTopic, feedback: MatchFeedbackTopic, chat: MatchChatTopic) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const sentResults = inject(SentResultsService);
  const resultFlow = inject(MatchResultFlowService);
  const questions = injectMatchQuestions();
  const { match, matchId, uiText, sentences, language, currentUser } = scene;
  const resultModalOpen = signal(false);

  const typedScore = computed((): readonly MatchSetScore[] | undefined => {
    const { status, score } = resultFlow.getOverride(matchId) ?? {};
    const { score: stored, workflowMeta } = match() ?? {};
    // Compare with the stored result: it may have been saved although the response was lost.
    const isStored =
      workflowMeta?.submittedByUserId === currentUser()?.id && isSameScore(withoutOpenSets(score), stored);
    return status || isStored ? undefined : score;
  });
  // Once the typed result is stored or obsolete, delete it from the device. Otherwise the next start restores it.
  effect(() => {
    const isSettled = match() !== null && (!typedScore() || !scene.isOpen() || scene.isOut());
    if (isSettled) resultFlow.forgetOnDevice(matchId);
  });
  /** The score in the input fields. Submitting or confirming the result stores it. */
  const shownScore = computed(() => (scene.isOpen() && typedScore()) || match()?.score);
  const setScore = (index: number): MatchSetScore => shownScore()?.[index] ?? { teamA: 0, teamB: 0 };
  const checkedScore = () => {
    const shown = match();
    return shown && matches.validateResultScoreForMatch(shown, withoutOpenSets(shownScore()));
  };

  const setIndexes = computed(() =>
    setIndexesFor(scene.selectedLeague()?.structureSettings.setsPerMatch, shownScore()),
  );

  /** A typed result that the server has not stored, with the reason and what the user can do. */
  const unsentResult = computed(() => {
    const [shown, sent] = [match(), resultFlow.getSent(matchId)];
    const score = compactScoreLabel({ score: typedScore() });
    if (!shown || !score) return null;
    const { unsentResult, unfinishedResult, noLongerPlays } = sentences();
    const { waits, refused } = sentResultsTexts[language()];
    if (scene.isOpen() && !scene.isOut()) {
      if (sent && sent.refusal === undefined && !feedback.saving()) {
        return { canSend: false, canChange: true, text: waits(score), waits: true };
      }
      const canSend = checkedScore()?.valid === true;
      if (canSend && sent?.refusal) return { canSend, canChange: true, text: refused(sent.refusal, score) };
      return { canSend, canChange: !canSend, text: (canSend ? unsentResult : unfinishedResult)(score) };
    }
    const { movedOn, seasonClosed } = matchRefusals[language()];
    const why = scene.isOpen() ? noLongerPlays : scene.isUnplayed() ? seasonClosed : movedOn(shown);
    return { canSend: false, canChange: false, text: refused(why, score) };
  });

  /** Why the typed result can no longer be sent. Null if it can. */
  const whyTooLate = computed(() => {
    const unsent = unsentResult();
    return unsent && !unsent.canSend && !unsent.canChange ? unsent.text : null;
  });

  function onSetScoreChange(setIndex: number, side: TeamSide, event: Event): void {
    const shown = match();
    if (!shown || !scene.canEditScoreInputs() || !scene.isOpen()) return;
    const games = numberIn(typedValue(event));
    const { teamA, teamB } = setScore(setIndex);
    const [a, b] = side === 'teamA' ? [games, teamB] : [teamA, games];
    feedback.clearSaveFeedback();
    resultFlow.updateSetScore(matchId, setIndex, a, b, shown.score);
  }

  /** Returns false if the result is sent later, because there is no connection. */
  async function send(action: ResultAction, shown: Match, score: Match['score'], note: string): Promise<unknown> {
    const by = {
      name: scene.userName() || 'User',
      userId: currentUser()?.id ?? 'unknown-user',
    };
    const finalized = (changed: Match) => [matchFinalizedMessage(language(), changed)];
    switch (action) {
      case 'submit':
        return sentResults.submit({ ...chat.channelFor(shown), match: shown, by, score: score ?? [], writer: 'match' });
      case 'confirm':
        return shown.status === 'conflict'
          ? steps.decideResult({ match: shown, decision: 'resolve', by, score, tells: finalized })
          : steps.decideResult({ match: shown, decision: 'validate', by, tells: finalized });
      case 'finalize':
        return steps.decideResult({ match: shown, decision: 'close', by, tells: finalized });
      case 'conflict':
        return steps.decideResult({
          ...chat.channelFor(shown),
          match: shown,
          decision: 'reject',
          by,
          note,
          tells: (changed) => [resultRejectedMessage(language(), 'match', changed)],
        });
    }
  }

  /** The typed result is kept, also for the result dialog of the chat. */
  function chooseSubstituteFirst(request: SubstituteToChoose): void {
    resultModalOpen.set(false);
    void chat.chooseSubstituteInChat(request);
  }

  /** Returns true if the result is stored or will be sent later. After a failure, the typed sets are kept. */
  async function persistCurrentMatchWithWorkflow(action: ResultAction, success: string, reason = ''): Promise<boolean> {
    const [shown, checked] = [match(), checkedScore()];
    if (!shown || !checked) return false;
    const isTyped = scene.isOpen() && action !== 'conflict';
    if (action !== 'conflict' && !checked.valid) {
      feedback.fail(checked.refusal.wordsIn(language()));
      return false;
    }
    const requests = substitutesToChoose(scene.requests());
    if (isTyped && !(await questions.mayHaveResult(shown, language(), requests, chooseSubstituteFirst))) return false;

    let isDone = false;
    await feedback.run(async () => {
      try {
        const isFinal = action === 'confirm' || action === 'finalize';
        if (isFinal && !(await questions.mayBeFinal(shown, language()))) return;
        const isLate = (await send(action, shown, checked.score, reason)) === false;
        isDone = true;
        if (isLate) return;
        resultFlow.clearOverride(matchId);
        feedback.succeed(success, action === 'submit' && !scene.canManageResults());
      } catch (error) {
        if (!isTyped || !whyTooLate()) throw error;
      }
    }, uiText().saveErrorDefault);
    return isDone;
  }

  const submitResult = async (): Promise<boolean> =>
    scene.canEditMatch() && persistCurrentMatchWithWorkflow('submit', uiText().submitSuccess);
  const confirmResult = async (): Promise<boolean> =>
    scene.canManageResults() && persistCurrentMatchWithWorkflow('confirm', uiText().confirmSuccess);
  const finalizeResult = async (): Promise<boolean> =>
    scene.canManageResults() && persistCurrentMatchWithWorkflow('finalize', uiText().finalizeSuccess);

  async function closeAfter(act: () => Promise<boolean>): Promise<void> {
    if (await act()) resultModalOpen.set(false);
  }

  return {
    resultModalOpen: resultModalOpen.asReadonly(),
    openResultModalFromActions(): void {
      feedback.clearSaveFeedback();
      resultModalOpen.set(true);
    },
    closeResultModal: () => resultModalOpen.set(false),
    setIndexes,
    getSetTeamAScore: (index: number): number => setScore(index).teamA,
    getSetTeamBScore: (index: number): number => setScore(index).teamB,
    /** All sets of the match. Sets without a score have 0 games. */
    sets: computed(() => setIndexes().map((index) => ({ label: uiText().setLabel(index), ...setScore(index) }))),
    hasUnsavedOverride: computed(() => typedScore() !== undefined),
    unsentResult,
    whyTooLate,
    forgetUnsentResult: () => resultFlow.clearOverride(matchId),
    onSetScoreChange,
    persistCurrentMatchWithWorkflow,
    submitResult,
    confirmResult,
    finalizeResult,
    // Older names of these operations and their conditions, which complete the interface. No page calls them.
    submitMockResult: submitResult,
    confirmMockResult: confirmResult,
    finalizeMockResult: finalizeResult,
    canSubmitMock: scene.canSubmitResult,
    canConfirmMock: scene.canConfirmResult,
    canFinalizeMock: scene.canFinalizeResult,
    submitResultFromActions: () => closeAfter(submitResult),
    shownScore,
    /** Shows an error if the typed sets are not a valid result. */
    isResultValid(): boolean {
      const refusal = checkedScore()?.refusal;
      if (refusal) feedback.fail(refusal.wordsIn(language()));
      return !refusal;
    },
  };
}
