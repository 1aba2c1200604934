import { inject, signal } from '@angular/core';

import type { TrainingJoinRequest } from '../../../core/data/training/training-join-request.record';
import { TrainingService } from '../../../domain/training/training.service';
import { formatTimestamp } from '../../shared/timestamps.rules';
import type { TrainingSectionTopic } from '../training-section.topic';

export type RequestsTopic = ReturnType<typeof requestsTopic>;

/** Join requests, which are answered one at a time. */
export function requestsTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const resolvingRequestId = signal('');

  const getGroupName = (groupId: string): string => {
    const group = section.getGroup(groupId);
    return group ? section.nameOf(group) : section.texts().classFallback;
  };

  async function resolveRequest(request: TrainingJoinRequest, decision: 'accepted' | 'rejected'): Promise<void> {
    if (resolvingRequestId()) return;
    const texts = section.texts();
    await section.confirmed(
      [texts.resolveTitle[decision], `${request.displayName} · ${getGroupName(request.groupId)}`],
      async () => {
        resolvingRequestId.set(request.id);
        try {
          await training.resolveRequest(request.clubId, request.id, decision);
        } finally {
          resolvingRequestId.set('');
        }
      },
      { done: texts.resolved[decision], failed: texts.notResolved },
    );
  }

  const formatRequestDate = (value: string): string => formatTimestamp(value, section.language()) || '—';

  return {
    resolvingRequestId: resolvingRequestId.asReadonly(),
    getGroupName,
    resolveRequest,
    isRefused: ({ clubId, id }: TrainingJoinRequest): boolean =>
      training.getRequestsForClub(clubId).find((request) => request.id === id)?.status === 'rejected',
    formatRequestDate,
  };
}
