import { computed, inject, linkedSignal, signal } from '@angular/core';

import { backendMessage } from '../../../core/connection/backend-message';
import { ChatService } from '../../../domain/chat/chat.service';
import {
  messageIds,
  scheduleApprovedByAllMessage,
  scheduleApprovedMessage,
  scheduleRequestedMessage,
  scheduleValidatedMessage,
} from '../../../domain/chat/workflow/match-workflow';
import { proposalToValidate, requestState, type ReadMessage } from '../../../domain/chat/workflow/read-workflow';
import { MatchStepsService } from '../../../domain/matches/match-steps.service';
import { MatchService } from '../../../domain/matches/match.service';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { getMatchScheduleValidationError, nextLocalDay } from './match-input.rules';
import type { MatchSceneTopic } from './match-scene.topic';

const usualStart = '19:00';

export type MatchScheduleTopic = ReturnType<typeof matchScheduleTopic>;

/** A new date for a match: proposed by one player, accepted by the others, validated by an admin. */
export function matchScheduleTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  match: MatchSceneTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const { workflow, activeMatch, matchChannel } = match;
  const { language, texts } = scene;

  const matchScheduleModalOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });
  const matchScheduleDate = signal('');
  const matchScheduleStartTime = signal(usualStart);
  const matchScheduleError = signal<string | null>(null);
  const matchScheduleSubmitting = signal(false);
  const isSettling = signal(false);
  const isAdminTurn = computed(() => scene.isAdminUser() && match.pendingSchedule() !== undefined);

  function openMatchScheduleModal(): void {
    matchScheduleDate.set(nextLocalDay(new Date()));
    matchScheduleStartTime.set(usualStart);
    matchScheduleError.set(null);
    matchScheduleModalOpen.set(true);
  }

  async function submitMatchScheduleProposalFromChat(): Promise<void> {
    const shown = activeMatch();
    if (matchScheduleSubmitting()) return;
    const [date, time] = [matchScheduleDate(), matchScheduleStartTime()];
    const problem = getMatchScheduleValidationError(date, time, new Date());
    if (problem || !shown) {
      matchScheduleError.set(problem ? texts()[problem] : texts().noLinkedMatch);
      return;
    }
    const [said, name] = [language(), match.userName()];
    matchScheduleSubmitting.set(true);
    matchScheduleError.set(null);
    try {
      const request = {
        divisionId: shown.divisionId,
        matchId: shown.id,
        scheduledDate: date,
        scheduledStartTime: time,
        requestedByName: name,
        requestedByUserId: scene.userId(),
        reason: texts().scheduleReason,
      };
      await steps.changeAndTell(
        { match: shown },
        (news) => matches.requestScheduleChangeFromChat(request, news),
        (changed, channelId) => [
          {
            ...scheduleRequestedMessage(said, { name, date, time }),
            id: messageIds.scheduleRequested(channelId, changed),
          },
        ],
      );
      matchScheduleModalOpen.set(false);
    } catch (error) {
      matchScheduleError.set(backendMessage(error, texts().scheduleFailed));
    } finally {
      matchScheduleSubmitting.set(false);
    }
  }

  async function settle(step: () => Promise<unknown>): Promise<void> {
    if (isSettling()) return;
    isSettling.set(true);
    notices.clear();
    try {
      await step();
    } catch (error) {
      notices.fail(error, texts().scheduleFailed);
    } finally {
      isSettling.set(false);
    }
  }

  async function approveScheduleRequest(message: ReadMessage): Promise<void> {
    const channel = matchChannel();
    const shown = activeMatch();
    const { canApprove, approvals, required } = requestState(workflow(), message);
    if (!channel || !canApprove) return;
    if (!shown) return notices.say(texts().noLinkedMatch);
    const said = language();
    await settle(async () => {
      const id = messageIds.scheduleApproved(channel.id, shown, scene.userId());
      await chat.tellOnce(channel, { ...scheduleApprovedMessage(said, match.userName()), id });
      if (approvals + 1 < required) return;
      const allIn = messageIds.scheduleApprovedByAll(channel.id, shown);
      await chat.tellOnce(channel, { ...scheduleApprovedByAllMessage(said), id: allIn });
    });
  }

  async function validateScheduleRequestFromChat(): Promise<void> {
    const shown = activeMatch();
    const request = match.pendingSchedule();
    if (!request) return notices.say(texts().noPendingSchedule);
    const { approvals, required } = requestState(workflow(), request);
    if (approvals < required) return notices.say(texts().tooFewAcceptances(approvals, required));
    const proposal = proposalToValidate(request, shown);
    if (!proposal) return notices.say(texts().noProposal);
    if (!shown) return notices.say(texts().noLinkedMatch);
    const said = language();
    await settle(() =>
      steps.changeAndTell(
        { match: shown },
        (news) =>
          matches.applyScheduleChangeFromChat(
            {
              divisionId: shown.divisionId,
              matchId: shown.id,
              scheduledDate: proposal.date,
              scheduledStartTime: proposal.startTime,
              scheduledEndTime: proposal.endTime,
              resolvedByName: match.userName(),
              resolvedByUserId: scene.userId(),
            },
            news,
          ),
        (changed, channelId) => [
          { ...scheduleValidatedMessage(said, proposal), id: messageIds.scheduleValidated(channelId, changed) },
        ],
      ),
    );
  }

  return {
    matchScheduleModalOpen: matchScheduleModalOpen.asReadonly(),
    matchScheduleDate: matchScheduleDate.asReadonly(),
    matchScheduleStartTime: matchScheduleStartTime.asReadonly(),
    matchScheduleError: matchScheduleError.asReadonly(),
    matchScheduleSubmitting: matchScheduleSubmitting.asReadonly(),
    isSettling: isSettling.asReadonly(),
    isAdminTurn,
    canShowMatchQuickEditScheduleAction: computed(
      () => match.canShowMatchQuickActions() && (isAdminTurn() || (match.isParticipant() && match.isFree())),
    ),
    handleMatchQuickEditSchedule(): void {
      if (isAdminTurn()) void validateScheduleRequestFromChat();
      else openMatchScheduleModal();
    },
    closeMatchScheduleModal(): void {
      if (!matchScheduleSubmitting()) matchScheduleModalOpen.set(false);
    },
    onMatchScheduleDateInput(date: string): void {
      matchScheduleDate.set(date);
      matchScheduleError.set(null);
    },
    onMatchScheduleStartTimeInput(time: string): void {
      matchScheduleStartTime.set(time);
      matchScheduleError.set(null);
    },
    submitMatchScheduleProposalFromChat,
    approveScheduleRequest,
  };
}
