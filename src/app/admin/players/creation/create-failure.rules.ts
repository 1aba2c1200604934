import { failureText } from '../../../core/connection/failure-text';
import type { CreationTexts } from './creation.texts';

const signs = [
  ['notAllowed', ['permission-denied', 'insufficient permissions']],
  ['duplicate', ['already-exists', 'already exists', 'duplicate']],
  ['unreachable', ['unavailable', 'network', 'offline']],
] as const;

const fieldOf = (failure: unknown, name: 'code' | 'message'): string =>
  typeof failure === 'object' && failure !== null ? String((failure as Record<string, unknown>)[name] ?? '') : '';

/** Why a player could not be stored, in words for whoever typed them in. */
export const createFailureMessage =
  (texts: () => CreationTexts) =>
  (failure: unknown): string => {
    const told = `${fieldOf(failure, 'code')} ${fieldOf(failure, 'message')}`.toLowerCase();
    const known = signs.find(([, words]) => words.some((word) => told.includes(word)));
    return known ? texts()[known[0]] : failureText(failure, texts().failed);
  };
