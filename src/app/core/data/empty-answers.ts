import { localKeep } from '../tools/storage';
import type { DocumentQuery } from './document';

const emptyAnswersKey = 'tovalo-empty-answers';
const mostKept = 500;

const known = (): string[] => (localKeep.read(emptyAnswersKey) ?? '').split('\n');

/**
 * What the server has answered with nothing. Without a connection the SDK answers from the device, and calls everything
 * empty that it has never been told: only what stands here may be called so. This goes with the SDK's own copies, for which
 * it speaks: without it, whoever comes back would be told of a lost connection.
 */
export const emptyAnswers = {
  has: (query: DocumentQuery): boolean => known().includes(JSON.stringify(query)),
  add(query: DocumentQuery): void {
    const [held, question] = [known(), JSON.stringify(query)];
    if (!held.includes(question)) localKeep.keep(emptyAnswersKey, [...held.slice(-mostKept), question].join('\n'));
  },
  forget: (): void => localKeep.keep(emptyAnswersKey, undefined),
};
