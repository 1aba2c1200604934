import { judgeFailure } from '../../connection/failure.rules';
import { keyedCell } from './live-for-user';

export type ClubFeatureLoadState = 'idle' | 'loading' | 'loaded' | 'error';

interface Load {
  readonly state: ClubFeatureLoadState;
  readonly error: string | null;
}

const notAsked: Load = { state: 'idle', error: null };

/** The load state of each club or league, and its last error. */
export function loadStates(textOf: (error: Error) => string) {
  const loads = keyedCell<Load>();
  const get = (key: string): Load => loads().get(key) ?? notAsked;
  const change = (key: string, changes: Partial<Load>): void =>
    loads.update((held) => new Map(held).set(key, { ...(held.get(key) ?? notAsked), ...changes }));
  return {
    stateOf: (key: string): ClubFeatureLoadState => get(key).state,
    errorOf: (key: string): string | null => get(key).error,
    started: (key: string): void => change(key, { state: 'loading' }),
    /** Marks a club or league as loaded, and clears its last error. */
    loaded: (key: string): void => change(key, { state: 'loaded', error: null }),
    failed: (key: string, error: Error): void => change(key, { state: 'error', error: textOf(error) }),
  };
}

export const isAccessRefused = (error: Error): boolean => judgeFailure(error).kind === 'rights';
