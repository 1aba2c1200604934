import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match } from '../../../core/data/matches/match.record';
import { clock } from '../../../core/tools/clock';
import { ChatService } from '../../../domain/chat/chat.service';
import { asStep, scheduleValidatedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';
import type { ScheduleRequest } from '../../../domain/match-workflow/requests/schedule-requests.rules';
import { MatchStepsService, type Telling } from '../../../domain/match-workflow/match-steps.service';
import {
  matchHasStarted,
  refuseOvertaken,
  withoutScheduleRequest,
  withScheduleChange,
  withScheduleChangeRequest,
} from '../../../domain/matches/match-changes.rules';
import { reasonGivenByChat } from '../../../domain/matches/reschedule-reason.texts';
import { injectMatchQuestions } from '../../../shared/match-questions';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import { getMatchScheduleValidationError, nextLocalDay } from './match-input.rules';
import type { ChannelMatchTopic } from './channel-match.topic';
import { settling } from './settling';

const usualStart = '19:00';

export type DateProposalTopic = ReturnType<typeof dateProposalTopic>;

/** A new date for a match: proposed by one player, accepted by the others, validated by an admin. */
export function dateProposalTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  match: ChannelMatchTopic,
  notices: ChatNoticesTopic,
) {
  const chat = inject(ChatService);
  const steps = inject(MatchStepsService);
  const questions = injectMatchQuestions();
  const matchRequests = inject(MatchRequestsService);
  const { activeMatch, matchChannel } = match;
  const { language, texts } = scene;

  const matchScheduleModalOpen = linkedSignal({ source: selection.activeChannelId, computation: () => false });
  const matchScheduleDate = signal('');
  const matchScheduleStartTime = signal(usualStart);
  const matchScheduleError = signal<string | null>(null);
  const submitting = oneAtATime(matchScheduleError, selection.activeChannelId);
  const { isSettling, settle } = settling(notices, () => texts().scheduleFailed);
  /** The request that this player has accepted, until all others have accepted it, too. */
  const accepted = signal<{ messageId: string; channel: ChatChannel; stored: Match; telling: Telling } | undefined>(
    undefined,
  );
  const requests = computed(() => match.requests()?.schedule ?? []);
  const openRequest = computed(() => requests().find(({ isOpen }) => isOpen));
  /**
   * Whether an admin can act on the open request. This is true even before all players have accepted, but until then
   * the action only says how many have.
   */
  const isAdminTurn = computed(() => scene.matchRights().runsMatches && !!openRequest());
  const isScheduleRequestReadyForAdminValidation = computed(() => {
    const request = openRequest();
    return !!request && request.approvals >= request.required;
  });

  function openMatchScheduleModal(): void {
    matchScheduleDate.set(nextLocalDay(clock.now()));
    matchScheduleStartTime.set(usualStart);
    matchScheduleError.set(null);
    notices.clear();
    matchScheduleModalOpen.set(true);
  }

  async function submitMatchScheduleProposalFromChat(): Promise<void> {
    const shown = activeMatch();
    if (submitting.busy()) return;
    const [date, time] = [matchScheduleDate(), matchScheduleStartTime()];
    const problem = getMatchScheduleValidationError(date, time, clock.now());
    if (problem || !shown) {
      matchScheduleError.set(problem ? texts()[problem] : texts().noLinkedMatch);
      return;
    }
    const [locale, name] = [language(), match.userName()];
    const isSent = await submitting.run(async () => {
      const request = {
        scheduledDate: date,
        scheduledStartTime: time,
        requestedByName: name,
        requestedByUserId: scene.userId(),
        reason: reasonGivenByChat[locale],
      };
      await steps.changeAndTell(
        { match: shown, telling: { language: locale } },
        (stored, now, settings) => withScheduleChangeRequest(stored, request, now, settings),
        (changed, channelId) => [asStep.scheduleRequested(channelId, changed)],
      );
    }, texts().scheduleFailed);
    if (isSent) matchScheduleModalOpen.set(false);
  }

  /** Reads the stored match. Throws if this request is no longer open. */
  async function readMatchFor({ messageId }: ScheduleRequest): Promise<Match> {
    const channel = matchChannel();
    const stored = await match.readMatch();
    if (!stored || !channel) throw new Error(texts().noLinkedMatch);
    const isOpen = matchRequests.ofChannel(channel).schedule.some((one) => one.isOpen && one.messageId === messageId);
    if (!isOpen) refuseOvertaken(stored);
    return stored;
  }

  async function approveScheduleRequest(request: ScheduleRequest): Promise<void> {
    const channel = matchChannel();
    if (!channel || !request.canApprove) return;
    const telling = { language: language() };
    await settle(async () => {
      const stored = await readMatchFor(request);
      const approval = asStep.scheduleApproved(channel.id, stored, scene.userId());
      await chat.tellOnce(channel, steps.messageAbout(stored, approval, telling));
      accepted.set({ messageId: request.messageId, channel, stored, telling });
    });
  }

  async function withdrawScheduleRequest(request: ScheduleRequest): Promise<void> {
    const seen = activeMatch();
    if (!seen?.rescheduleMeta || !request.canWithdraw) return;
    const by = { name: match.userName(), userId: scene.userId() };
    const { rescheduleMeta } = seen;
    await settle(() =>
      steps.changeAndTell(
        { match: seen, telling: { language: language() } },
        (stored, now) => withoutScheduleRequest(stored, rescheduleMeta, by, now),
        (changed, channelId) => [asStep.scheduleRejected(channelId, changed)],
      ),
    );
  }

  // Report that all players have accepted. If the last two accept at the same time, only one message is stored.
  effect(() => {
    const last = accepted();
    if (!last || matchChannel()?.id !== last.channel.id) return;
    const request = requests().find(({ messageId }) => messageId === last.messageId);
    if (!request?.completedBy) return;
    const { channel, stored, telling } = last;
    const all = asStep.scheduleApprovedByAll(channel.id, stored, request.completedBy);
    untracked(() => {
      accepted.set(undefined);
      chat
        .tellOnce(channel, steps.messageAbout(stored, all, telling))
        .catch((error: unknown) => console.error('Failed to report that all players accept another date:', error));
    });
  });

  async function validateScheduleRequestFromChat(): Promise<void> {
    const request = openRequest();
    if (!request) return notices.say(texts().noPendingSchedule);
    const { approvals, required, proposal } = request;
    if (approvals < required) return notices.say(texts().tooFewAcceptances(approvals, required));
    const [locale, resolvedByName, league] = [language(), match.userName(), scene.selectedLeague()];
    await settle(async () => {
      const stored = await readMatchFor(request);
      if (!proposal) throw new Error(texts().noProposal);
      const slot = {
        scheduledDate: proposal.date,
        scheduledStartTime: proposal.startTime,
        scheduledEndTime: proposal.endTime,
      };
      const change = { ...slot, resolvedByName, resolvedByUserId: scene.userId() };
      const store = () =>
        steps.changeAndTell(
          { match: stored, telling: { language: locale } },
          (latest, now, settings) => withScheduleChange(latest, change, now, settings),
          (changed, channelId) => [
            changed.rescheduleMeta?.status === 'rejected'
              ? asStep.scheduleRejected(channelId, changed)
              : { ...scheduleValidatedMessage(locale, proposal), ...asStep.scheduleValidated(channelId, changed) },
          ],
        );
      const hasStarted = matchHasStarted(stored);
      await (league && !hasStarted ? questions.takeCourt(league, { ...stored, ...slot }, locale, store) : store());
    });
  }

  return {
    matchScheduleModalOpen: matchScheduleModalOpen.asReadonly(),
    matchScheduleDate: matchScheduleDate.asReadonly(),
    matchScheduleStartTime: matchScheduleStartTime.asReadonly(),
    matchScheduleError: matchScheduleError.asReadonly(),
    matchScheduleSubmitting: submitting.busy,
    openRequest,
    isSettling,
    isAdminTurn,
    isScheduleRequestReadyForAdminValidation,
    canShowMatchQuickEditScheduleAction: computed(
      () => match.canShowMatchQuickActions() && (isAdminTurn() || (match.isParticipant() && match.isFree())),
    ),
    handleMatchQuickEditSchedule(): void {
      if (isAdminTurn()) void validateScheduleRequestFromChat();
      else openMatchScheduleModal();
    },
    closeMatchScheduleModal(): void {
      if (!submitting.busy()) matchScheduleModalOpen.set(false);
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
    withdrawScheduleRequest,
  };
}
