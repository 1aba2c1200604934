import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { Match, MatchStatus } from '../../../core/data/matches/match.record';
import { playerApprovals, resultValidatedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import { MatchResultFlowService } from '../../../domain/matches/match-result-flow.service';
import { chatScoreLabel } from '../../../domain/match-workflow/messages/message-parts.rules';
import { SentResultsService } from '../../../domain/match-workflow/sent-results.service';
import { sentResultsTexts } from '../../../domain/match-workflow/sent-results.texts';
import { MatchStepsService, type ResultDecisionKind } from '../../../domain/match-workflow/match-steps.service';
import { refuseOvertaken } from '../../../domain/matches/match-changes.rules';
import { isSameScore } from '../../../domain/matches/result-changes.rules';
import { injectMatchQuestions } from '../../../shared/match-questions';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { readSets, type TypedSet } from './match-input.rules';
import type { ChannelMatchTopic } from './channel-match.topic';
import { settling } from './settling';
import type { SubstitutesTopic } from './substitutes.topic';

/** What is stored when an admin validates a result. It depends on the status of the match. */
const decisions: Partial<Record<MatchStatus, ResultDecisionKind>> = { submitted: 'validate', confirmed: 'close' };

export type ResultAgreementTopic = ReturnType<typeof resultAgreementTopic>;

/** The result of a match in its chat: one player submits it, and the others agree or an admin validates it. */
export function resultAgreementTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  match: ChannelMatchTopic,
  notices: ChatNoticesTopic,
  substitutes: SubstitutesTopic,
) {
  const steps = inject(MatchStepsService);
  const sentResults = inject(SentResultsService);
  const resultFlow = inject(MatchResultFlowService);
  const questions = injectMatchQuestions();
  const { activeMatch } = match;
  const { language, texts } = scene;

  const matchResultModalOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });
  /** The typed sets, until they are sent. */
  const matchResultSetScores = linkedSignal<string, readonly TypedSet[]>({
    source: selection.activeChannelId,
    computation: () => [],
  });
  const matchResultError = signal<string | null>(null);
  const submitting = oneAtATime(matchResultError, selection.activeChannelId);
  /** Says that the user's submitted result is not stored yet. */
  const unsentResult = computed(() => {
    const score = match.requests()?.scene.sentScore;
    const isWaiting = score && match.isOpenToResult() && !matchResultModalOpen();
    return isWaiting ? sentResultsTexts[language()].waits(chatScoreLabel(score)) : undefined;
  });
  const { isSettling, settle } = settling(notices, () => texts().validateFailed);

  /** The submitted result, until there is a decision. */
  const result = computed(() => match.requests()?.result);
  const isAdminTurn = computed(
    () => scene.matchRights().decidesResults && (result() !== undefined || activeMatch()?.status === 'confirmed'),
  );

  effect(() => {
    const [shown, channel] = [activeMatch(), match.matchChannel()];
    if (!shown || !channel || !match.canWrite()) return;
    void untracked(() => steps.closeLeftOpen(shown, channel, { language: language() }));
  });

  function setsToType(): readonly TypedSet[] {
    const sets = scene.selectedLeague()?.structureSettings.setsPerMatch ?? 3;
    const unsent = resultFlow.getOverride(activeMatch()?.id ?? '')?.score ?? [];
    return Array.from({ length: sets }, (_, set) => {
      const { teamA = 0, teamB = 0 } = unsent[set] ?? {};
      return teamA || teamB ? { teamA: `${teamA}`, teamB: `${teamB}` } : { teamA: '', teamB: '' };
    });
  }

  function openMatchResultModal(): void {
    if (!matchResultSetScores().some(({ teamA, teamB }) => teamA || teamB)) matchResultSetScores.set(setsToType());
    matchResultError.set(null);
    notices.clear();
    matchResultModalOpen.set(true);
  }

  async function submitMatchResultFromChat(): Promise<void> {
    const shown = activeMatch();
    if (submitting.busy()) return;
    const { score, problem } = readSets(matchResultSetScores());
    if (problem || !shown) {
      matchResultError.set(problem ? texts()[problem] : texts().noLinkedMatch);
      return;
    }
    const name = match.userName();
    const isSent = await submitting.run(async () => {
      const requests = match.requests()?.substitutes.filter(substitutes.canAddSubstituteToRequest) ?? [];
      const choose = substitutes.openSubstitutePicker;
      if (!(await questions.mayHaveResult(shown, language(), requests, choose))) return false;
      const by = { name, userId: scene.userId() };
      await sentResults.submit({ match: shown, score, by, writer: 'chats' });
      return true;
    }, texts().submitFailed);
    if (!isSent) return;
    matchResultModalOpen.set(false);
    matchResultSetScores.set([]);
  }

  /** Reads the stored match. Throws if its result is not the one that the user has seen. */
  async function readResult(seen: Match['score']): Promise<Match> {
    const stored = await match.readMatch();
    if (!stored) throw new Error(texts().noLinkedMatch);
    if (!stored.score?.length) throw new Error(texts().noScore);
    if (seen && !isSameScore(seen, stored.score)) refuseOvertaken(stored);
    return stored;
  }

  async function approveSubmittedMatchResult(): Promise<void> {
    const seen = result();
    if (!seen?.canApprove) return;
    const telling = { language: language() };
    await settle(async () =>
      steps.acceptResult({
        match: await readResult(seen.score),
        telling,
        earlierApprovals: seen.approvers,
        all: seen.required,
        enough: playerApprovals.count,
      }),
    );
  }

  /** Validates the result as an admin, who doesn't need the agreement of the players. */
  async function validateSubmittedMatchResultFromChat(): Promise<void> {
    if (!isAdminTurn()) return notices.say(texts().noPendingResult);
    const seen = result()?.score ?? activeMatch()?.score;
    const locale = language();
    await settle(async () => {
      const stored = await readResult(seen);
      const decision = decisions[stored.status];
      if (!decision) return refuseOvertaken(stored);
      await steps.decideResult({
        match: stored,
        decision,
        tells: ({ score = [] }) => [resultValidatedMessage(locale, score)],
      });
    });
  }

  return {
    matchResultModalOpen: matchResultModalOpen.asReadonly(),
    matchResultSetScores: matchResultSetScores.asReadonly(),
    matchResultError: matchResultError.asReadonly(),
    matchResultSubmitting: submitting.busy,
    unsentResult,
    isSettling,
    isAdminTurn,
    canShowMatchQuickSubmitResultAction: computed(
      () => match.canShowMatchQuickActions() && (isAdminTurn() || (match.isParticipant() && match.isOpenToResult())),
    ),
    handleMatchQuickSubmitResult(): void {
      if (isAdminTurn()) void validateSubmittedMatchResultFromChat();
      else openMatchResultModal();
    },
    closeMatchResultModal(): void {
      if (!submitting.busy()) matchResultModalOpen.set(false);
    },
    updateMatchResultSetScore(setIndex: number, side: keyof TypedSet, typed: string): void {
      matchResultSetScores.update((sets) =>
        sets.map((set, index) => (index === setIndex ? { ...set, [side]: typed } : set)),
      );
      matchResultError.set(null);
    },
    submitMatchResultFromChat,
    approveSubmittedMatchResult,
  };
}
