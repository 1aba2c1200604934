import { computed, inject, signal } from '@angular/core';

import type { Match, MatchSetScore, MatchStatus } from '../../../core/data/matches/match.record';
import { nowText } from '../../../core/tools/time';
import {
  withClosedResult,
  withFinalResult,
  withRejectedResult,
  withSubmittedResult,
} from '../../../domain/matches/match-changes.rules';
import { isOpenToResult } from '../../../domain/matches/match-list.rules';
import { MatchResultFlowService } from '../../../domain/matches/match-result-flow.service';
import type { TeamSide } from '../../../domain/matches/match-score.rules';
import { MatchService } from '../../../domain/matches/match.service';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { gamesIn, setIndexesFor, withoutOpenSets } from './match-score.rules';
import type { MatchStoreTopic } from '../match-store.topic';
import { typedValue } from '../typed-value';

export type ResultAction = 'submit' | 'confirm' | 'finalize' | 'conflict';

const statusAfter: Record<ResultAction, MatchStatus> = {
  submit: 'submitted',
  confirm: 'final',
  finalize: 'final',
  conflict: 'conflict',
};

export type MatchResultTopic = ReturnType<typeof matchResultTopic>;

/** A result on its way: typed set by set, checked, and only then stored and told in the match's channel. */
export function matchResultTopic(
  scene: MatchSceneTopic,
  store: MatchStoreTopic,
  feedback: MatchFeedbackTopic,
  chat: MatchChatTopic,
) {
  const matches = inject(MatchService);
  const resultFlow = inject(MatchResultFlowService);
  const { match, matchId, uiText } = scene;
  const resultModalOpen = signal(false);

  const setScore = (index: number): MatchSetScore => match()?.score?.[index] ?? { teamA: 0, teamB: 0 };

  function onSetScoreChange(setIndex: number, side: TeamSide, event: Event): void {
    const shown = match();
    if (!shown || !scene.canEditScoreInputs() || !scene.isOpen()) return;
    const games = gamesIn(typedValue(event));
    const { teamA, teamB } = setScore(setIndex);
    const [a, b] = side === 'teamA' ? [games, teamB] : [teamA, games];
    feedback.clearSaveFeedback();
    resultFlow.updateSetScore(matchId, setIndex, a, b, shown.score);
  }

  function withResult(action: ResultAction, stored: Match, score: Match['score'], reason: string): Match {
    const now = nowText();
    const user = scene.currentUser();
    const name = user?.name.trim() || scene.currentDivisionMembership()?.displayName || 'User';
    const userId = user?.id ?? 'unknown-user';
    switch (action) {
      case 'submit':
        return withSubmittedResult(stored, score, { submittedByName: name, submittedByUserId: userId }, now);
      case 'confirm':
        return withFinalResult(stored, score, { validatedByName: name, validatedByUserId: userId }, now);
      case 'finalize':
        return withClosedResult(stored, score, { name, userId }, now);
      case 'conflict':
        return withRejectedResult(stored, reason, { name, userId }, now);
    }
  }

  /** Answers whether the result is stored. A refused or lost one leaves the typed sets where they are. */
  async function persistCurrentMatchWithWorkflow(action: ResultAction, success: string, reason = ''): Promise<boolean> {
    const shown = match();
    if (!shown) return false;
    let { score } = shown;
    if (action !== 'conflict') {
      const checked = matches.validateResultScoreForMatch(shown, withoutOpenSets(score));
      if (!checked.valid) {
        feedback.fail(checked.error || uiText().saveErrorDefault);
        return false;
      }
      ({ score } = checked);
    }

    let isStored = false;
    await feedback.run(async () => {
      const changed = scene.firebaseConfigured
        ? await store.change((stored) => {
            if (stored.status === 'final') throw new Error('Este jogo já está finalizado.');
            if (action === 'submit' && !isOpenToResult(stored)) throw new Error(uiText().workflowSubmittedPlayer);
            return withResult(action, stored, action === 'conflict' ? stored.score : score, reason);
          })
        : withResult(action, shown, score, reason);
      resultFlow.clearOverride(matchId);
      if (!scene.firebaseConfigured) {
        // The result is kept here alone, with who sent it: nobody is asked to accept the own one.
        matches.upsertLocalMatch(changed);
        resultFlow.setStatus(matchId, statusAfter[action], score);
      }
      isStored = true;
      await chat.maybePostWorkflowResultEventToMatchChat(changed, action === 'confirm' ? 'finalize' : action);
      feedback.succeed(success);
    }, uiText().saveErrorDefault);
    return isStored;
  }

  const submitMockResult = async (): Promise<boolean> =>
    scene.canEditMatch() && persistCurrentMatchWithWorkflow('submit', uiText().submitSuccess);
  const confirmMockResult = async (): Promise<boolean> =>
    scene.canManageResults() && persistCurrentMatchWithWorkflow('confirm', uiText().confirmSuccess);
  const finalizeMockResult = async (): Promise<boolean> =>
    scene.canManageResults() && persistCurrentMatchWithWorkflow('finalize', uiText().finalizeSuccess);

  return {
    resultModalOpen: resultModalOpen.asReadonly(),
    openResultModalFromActions: () => resultModalOpen.set(true),
    closeResultModal: () => resultModalOpen.set(false),
    setIndexes: computed(() => setIndexesFor(scene.selectedLeague()?.structureSettings.setsPerMatch)),
    getSetTeamAScore: (index: number): number => setScore(index).teamA,
    getSetTeamBScore: (index: number): number => setScore(index).teamB,
    hasUnsavedOverride: computed(() => resultFlow.getOverride(matchId) !== undefined),
    onSetScoreChange,
    persistCurrentMatchWithWorkflow,
    submitMockResult,
    confirmMockResult,
    finalizeMockResult,
    async submitResultFromActions(): Promise<void> {
      if (await submitMockResult()) resultModalOpen.set(false);
    },
  };
}
