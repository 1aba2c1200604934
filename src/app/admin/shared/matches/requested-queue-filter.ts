import { safeSessionStorage } from '../../../core/tools/storage';

const key = 'tovalo-admin-matches-validation-filter';

/** The filter that the overview requests for the queue of the matches section. It applies once. */
export const requestedQueueFilter = {
  leave: (filter: 'conflict' | 'overdue' | 'pending'): void => safeSessionStorage.write(key, filter),
  take(): string | undefined {
    const filter = safeSessionStorage.read(key);
    safeSessionStorage.remove(key);
    return filter;
  },
};
