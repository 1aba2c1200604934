import { inject } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { TrainingJoinRequest } from '../../../core/data/training/training-join-request.record';
import { TrainingService } from '../../../domain/training/training.service';
import { formatTimestamp } from '../../shared/timestamps.rules';
import type { TrainingSectionTopic } from '../training-section.topic';

export type RequestsTopic = ReturnType<typeof requestsTopic>;

/** Join requests, which are answered one at a time. */
export function requestsTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const resolving = oneAtATime(section.showError);

  const getGroupName = (groupId: string): string => {
    const group = section.getGroup(groupId);
    return group ? section.nameOf(group) : section.texts().classFallback;
  };

  async function resolveRequest(request: TrainingJoinRequest, decision: 'accepted' | 'rejected'): Promise<void> {
    if (resolving.busy()) return;
    const texts = section.texts();
    const question = `${request.displayName} · ${getGroupName(request.groupId)}`;
    if (!(await section.isSure(texts.resolveTitle[decision], question))) return;
    const resolve = () => training.resolveRequest(request.clubId, request.id, decision);
    if (await resolving.run(resolve, texts.notResolved, request.id))
      section.showResult({ message: texts.resolved[decision] });
  }

  const formatRequestDate = (value: string): string => formatTimestamp(value, section.language()) || '—';

  return {
    resolvingRequestId: resolving.busyWith,
    getGroupName,
    resolveRequest,
    isRefused: ({ clubId, id }: TrainingJoinRequest): boolean =>
      training.getRequestsForClub(clubId).find((request) => request.id === id)?.status === 'rejected',
    formatRequestDate,
  };
}
