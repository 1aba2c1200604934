import { computed, inject, signal } from '@angular/core';

import { liveRecords } from '../../../core/data/live-records';
import type { Match } from '../../../core/data/matches/match.record';
import { ChatService } from '../../../domain/chat/chat.service';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { MatchStepsService } from '../../../domain/match-workflow/match-steps.service';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchResultTopic } from './match-result.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import { compactScoreLabel, summarizeScore } from './set-scores.rules';
import { typedValue } from '../typed-value';

const consumer = 'match-page';

/** Whether the players have to accept a result or another day. */
const isAgreedOn = (match: Match | null): boolean =>
  !!match && (match.status === 'submitted' || isPendingMatchReschedule(match));

export type MatchApprovalsTopic = ReturnType<typeof matchApprovalsTopic>;

/** The answers to a submitted result: players accept it, and a manager makes it official or sends it back. */
export function matchApprovalsTopic(
  scene: MatchSceneTopic,
  feedback: MatchFeedbackTopic,
  chat: MatchChatTopic,
  result: MatchResultTopic,
  isShown: () => boolean,
) {
  const chats = inject(ChatService);
  const steps = inject(MatchStepsService);
  const { match, language, sentences, uiText, requests } = scene;
  const validateResultModalOpen = signal(false);
  const resultRejectionNoteOpen = signal(false);
  const resultRejectionNote = signal('');

  // Approvals are messages. Without the latest messages, a player who has approved would be asked again.
  const countedChannelId = computed(() =>
    isShown() && isAgreedOn(match()) ? requests().scene.channel?.id : undefined,
  );
  liveRecords(() => {
    const channelId = countedChannelId();
    if (!channelId) return undefined;
    return () => {
      chats.startRealtimeMessagesForChannel(channelId, consumer);
      return () => chats.stopRealtimeMessagesForChannel(channelId, consumer);
    };
  });

  const canAcceptSubmittedResult = computed(() => requests().result?.canApprove === true);
  const getSubmittedResultSubmitterDisplayName = computed(() => requests().result?.submitter || sentences().aPlayer);

  async function acceptSubmittedResultFromActions(): Promise<void> {
    const [shown, submitted] = [match(), requests().result];
    if (!shown || !submitted?.canApprove) return;
    await feedback.run(async () => {
      const { channel, about } = chat.channelFor(shown);
      if (!channel) throw new Error(sentences().chatUnavailable);
      let outcome = sentences().accepted;
      await steps.acceptResult({
        match: shown,
        channel,
        about,
        telling: { language: language() },
        earlierApprovals: submitted.approvers,
        whenKnown: () => (outcome = sentences().acceptedBefore),
        all: submitted.required,
      });
      feedback.succeed(outcome);
    }, sentences().chatUnavailable);
  }

  function setRejectionNote(open: boolean): void {
    resultRejectionNoteOpen.set(open);
    resultRejectionNote.set('');
  }

  function closeValidateResultModal(): void {
    validateResultModalOpen.set(false);
    setRejectionNote(false);
  }

  async function validateResultFromActions(): Promise<void> {
    const isStored = scene.canConfirmResult()
      ? await result.confirmResult()
      : scene.canFinalizeResult() && (await result.finalizeResult());
    if (isStored) closeValidateResultModal();
  }

  async function rejectSubmittedResultFromValidation(): Promise<void> {
    if (!match() || !scene.canShowValidateResultAction()) return;
    const note = resultRejectionNote().trim();
    if (!note) {
      feedback.fail(sentences().rejectionNeedsNote);
      return;
    }
    const isStored = await result.persistCurrentMatchWithWorkflow('conflict', uiText().conflictSuccess, note);
    if (isStored) closeValidateResultModal();
  }

  return {
    canAcceptSubmittedResult,
    getAcceptSubmittedResultIntroLabel: computed(() =>
      sentences().submittedBy(getSubmittedResultSubmitterDisplayName()),
    ),
    getAcceptSubmittedResultScoreLabel: computed(() => compactScoreLabel(match() ?? {})),
    acceptSubmittedResultFromActions,

    validateResultModalOpen: validateResultModalOpen.asReadonly(),
    resultRejectionNoteOpen: resultRejectionNoteOpen.asReadonly(),
    resultRejectionNote: resultRejectionNote.asReadonly(),
    scoreSummary: computed(() => summarizeScore({ score: result.shownScore() })),
    openValidateResultModalFromActions: () => validateResultModalOpen.set(true),
    /** Opens the validation dialog, so that a manager sees the winner of the typed sets before the match is final. */
    validateTypedResult(): void {
      if (!result.isResultValid()) return;
      result.closeResultModal();
      validateResultModalOpen.set(true);
    },
    closeValidateResultModal,
    openResultRejectionNote(): void {
      setRejectionNote(true);
      feedback.clearSaveFeedback();
    },
    closeResultRejectionNote(): void {
      setRejectionNote(false);
      feedback.clearSaveFeedback();
    },
    onResultRejectionNoteInput(event: Event): void {
      resultRejectionNote.set(typedValue(event));
      feedback.clearSaveFeedback();
    },
    validateResultFromActions,
    rejectSubmittedResultFromValidation,
  };
}
