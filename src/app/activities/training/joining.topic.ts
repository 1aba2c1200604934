import { computed, inject, linkedSignal, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { TrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import { TrainingService } from '../../domain/training/training.service';
import type { ClassesTopic } from './classes.topic';

export interface TrainingNotice {
  readonly tone: 'success' | 'error';
  readonly text: string;
  /** The class of a request that was sent, or whose response got lost. */
  readonly requestedGroupId?: string;
  readonly requestedPlayerId?: string;
}

export type JoiningTopic = ReturnType<typeof joiningTopic>;

/** Requests a spot in a class or withdraws the request, one at a time. */
export function joiningTopic(classes: ClassesTopic, joined: () => void) {
  const training = inject(TrainingService);
  const { texts } = classes;
  const submittingPlayerId = signal('');
  const message = signal<TrainingNotice | null>(null);
  const { busyWith: submittingGroupId, run } = oneAtATime((text) => message.set(text ? { tone: 'error', text } : null));
  /** The class of a new request, until the list of requests is updated. */
  const askedGroupId = linkedSignal({ source: classes.myRequests, computation: () => '' });

  async function requestJoin(group: TrainingGroup, playerId = ''): Promise<void> {
    const clubId = classes.clubId();
    if (!clubId || submittingGroupId()) return;
    submittingPlayerId.set(playerId);
    const ask = () => training.requestJoin(clubId, group.id, playerId);
    const requested = { requestedGroupId: group.id, requestedPlayerId: playerId };
    if (!(await run(ask, texts().requestSendError, group.id))) {
      return message.update((error) => error && { ...error, ...requested });
    }
    askedGroupId.set(group.id);
    joined();
    message.set({ tone: 'success', text: texts().requestSent, ...requested });
  }

  async function withdrawRequest({ clubId, id, groupId }: TrainingJoinRequest): Promise<void> {
    const withdraw = () => training.withdrawRequest(clubId, id);
    if (!(await run(withdraw, texts().requestWithdrawError, groupId))) return;
    message.set({ tone: 'success', text: texts().requestWithdrawn });
  }

  return {
    submittingGroupId,
    submittingPlayerId: submittingPlayerId.asReadonly(),
    message: computed((): TrainingNotice | null => {
      const last = message();
      const status =
        last?.requestedGroupId && classes.getRequestForGroup(last.requestedGroupId, last.requestedPlayerId)?.status;
      if (!status) return last;
      // If the request is in the list, it was sent, even if the response got lost.
      if (status === 'pending') return { tone: 'success', text: texts().requestSent };
      // An admin has answered the request, so its success message is outdated.
      return last?.tone === 'success' ? null : last;
    }),
    isRequestComing: computed(() => askedGroupId() !== ''),
    clearMessage: (): void => message.set(null),
    requestJoin,
    withdrawRequest,
  };
}
