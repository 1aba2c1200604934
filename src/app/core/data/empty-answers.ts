import { userKeep } from '../tools/user-keep';
import type { DocumentQuery } from './document';

const keptAs = 'empty answers';
const mostKept = 500;

const known = (): readonly string[] => userKeep.read(keptAs) ?? [];

/**
 * What the server has answered with nothing. Without a connection the SDK answers from the device, and calls everything
 * empty that it has never been told: only what stands here may be called so.
 */
export const emptyAnswers = {
  has: (query: DocumentQuery): boolean => known().includes(JSON.stringify(query)),
  add(query: DocumentQuery): void {
    const [held, question] = [known(), JSON.stringify(query)];
    if (!held.includes(question)) userKeep.keep(keptAs, [...held.slice(-mostKept), question]);
  },
};
