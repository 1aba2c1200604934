import { computed, inject, linkedSignal, signal } from '@angular/core';

import { mayHaveHappened } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { TrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { TrainingService } from '../../domain/training/training.service';
import type { ClassesTopic } from './classes.topic';

export interface TrainingNotice {
  readonly tone: 'success' | 'error';
  readonly text: string;
  /** The class that was asked for, when nobody has heard whether that arrived. */
  readonly unheardOf?: string;
}

export type JoiningTopic = ReturnType<typeof joiningTopic>;

/** Asks for a place in a class, or takes the question back: one at a time. */
export function joiningTopic(classes: ClassesTopic, joined: () => void) {
  const training = inject(TrainingService);
  const { language } = inject(AppLanguageService);
  const { texts } = classes;
  const submittingGroupId = signal('');
  const message = signal<TrainingNotice | null>(null);
  /** The class just asked for, until the player's requests are told anew. */
  const askedGroupId = linkedSignal({ source: classes.myRequests, computation: () => '' });

  async function send(
    groupId: string,
    call: () => Promise<void>,
    fallback: () => string,
    isQuestion = false,
  ): Promise<boolean> {
    if (submittingGroupId()) return false;
    submittingGroupId.set(groupId);
    message.set(null);
    try {
      await call();
      return true;
    } catch (failure) {
      const unheardOf = isQuestion && mayHaveHappened(failure) ? groupId : undefined;
      message.set({ tone: 'error', text: failureText(failure, fallback(), language()), unheardOf });
      return false;
    } finally {
      submittingGroupId.set('');
    }
  }

  async function requestJoin(group: TrainingGroup): Promise<void> {
    const clubId = classes.clubId();
    if (!clubId) return;
    const ask = () => training.requestJoin(clubId, group.id);
    if (!(await send(group.id, ask, () => texts().requestSendError, true))) return;
    askedGroupId.set(group.id);
    joined();
    message.set({ tone: 'success', text: texts().requestSent });
  }

  async function withdrawRequest({ clubId, id, groupId }: TrainingJoinRequest): Promise<void> {
    const withdraw = () => training.withdrawRequest(clubId, id);
    if (!(await send(groupId, withdraw, () => texts().requestWithdrawError))) return;
    message.set({ tone: 'success', text: texts().requestWithdrawn });
  }

  return {
    submittingGroupId: submittingGroupId.asReadonly(),
    message: computed((): TrainingNotice | null => {
      const told = message();
      // The request itself may come before the answer to it.
      const hasArrived = told?.unheardOf && classes.getRequestForGroup(told.unheardOf)?.status === 'pending';
      return hasArrived ? { tone: 'success', text: texts().requestSent } : told;
    }),
    isRequestComing: computed(() => askedGroupId() !== ''),
    clearMessage: (): void => message.set(null),
    requestJoin,
    withdrawRequest,
  };
}
