import { failureText } from '../../../core/connection/failure-text';
import type { CreationTexts } from './creation.texts';

const knownCauses = [
  ['notAllowed', ['permission-denied', 'insufficient permissions']],
  ['duplicate', ['already-exists', 'already exists', 'duplicate']],
  ['unreachable', ['unavailable', 'network', 'offline']],
] as const;

const fieldOf = (failure: unknown, name: 'code' | 'message'): string =>
  typeof failure === 'object' && failure !== null ? String((failure as Record<string, unknown>)[name] ?? '') : '';

export const createFailureMessage =
  (texts: () => CreationTexts) =>
  (failure: unknown): string => {
    const description = `${fieldOf(failure, 'code')} ${fieldOf(failure, 'message')}`.toLowerCase();
    const known = knownCauses.find(([, words]) => words.some((word) => description.includes(word)));
    return known ? texts()[known[0]] : failureText(failure, texts().failed);
  };
