import { sessionKeep } from '../../../core/tools/storage';

const key = 'tovalo-admin-matches-validation-filter';

/** The filter that the overview requests for the queue of the matches section. It applies once. */
export const requestedQueueFilter = {
  leave: (filter: 'conflict' | 'overdue' | 'pending'): void => sessionKeep.keep(key, filter),
  take(): string | undefined {
    const filter = sessionKeep.read(key);
    sessionKeep.keep(key, undefined);
    return filter;
  },
};
