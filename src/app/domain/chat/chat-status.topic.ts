import { failureText } from '../../core/connection/failure-text';
import { mapCell } from '../../core/tools/map-cell';

/** The names of the live queries, in the order in which an error message lists them. */
const liveSources = {
  memberships: 'acessos aos canais',
  channels: 'lista de canais',
  notifications: 'notificações',
  mentions: 'menções',
  'mention-all': 'menções @todos',
  'active-channel': 'mensagens do canal ativo',
} as const;
export type LiveSource = keyof typeof liveSources;

/** The key for errors that belong to no known league. */
export const noLeague = 'unknown';

export type ChatStatusTopic = ReturnType<typeof chatStatusTopic>;

/** Chat errors by league or club. */
export function chatStatusTopic() {
  const errors = mapCell<Error>();
  /** Leagues whose error is about an unsaved message. The next saved message clears that error. */
  const unsaved = new Set<string>();
  const liveErrors = mapCell<Partial<Record<LiveSource, string>>>();

  /** The error in Portuguese. Pages show `getReasonForLeague`. */
  function getErrorForLeague(key: string): string | null {
    const error = errors.get(key);
    if (error) return error.message;
    const failed = liveErrors.get(key);
    if (!failed) return null;
    const reasons = (Object.keys(liveSources) as LiveSource[])
      .filter((source) => failed[source] !== undefined)
      .map((source) => `${liveSources[source]}: ${failed[source]}`);
    return reasons.length > 0 ? `Falha ao sincronizar chat em tempo real — ${reasons.join(' · ')}` : null;
  }

  /** The error in the user's language, without the names of failed sources. */
  function getReasonForLeague(key: string): string | null {
    const error = errors.get(key);
    return error ? failureText(error) : (Object.values(liveErrors.get(key) ?? {}).find((reason) => reason) ?? null);
  }

  function getChannelListError(key: string): string | undefined {
    const failed = liveErrors.get(key);
    return failed?.memberships ?? failed?.channels;
  }

  function clearLiveError(key: string, source: LiveSource): void {
    if (liveErrors.get(key)?.[source] !== undefined) {
      liveErrors.set(key, { ...liveErrors.get(key), [source]: undefined });
    }
  }

  return {
    getErrorForLeague,
    getReasonForLeague,
    getChannelListError,
    clearError: errors.remove,
    setError(key: string, error: Error): void {
      unsaved.delete(key);
      errors.set(key, error);
    },
    setSaveError(key: string, error: Error): void {
      unsaved.add(key);
      errors.set(key, error);
    },
    clearSaveError(key: string): void {
      if (unsaved.delete(key)) errors.remove(key);
    },
    setLiveError: (key: string, source: LiveSource, error: string) =>
      liveErrors.set(key, { ...liveErrors.get(key), [source]: error }),
    clearLiveError,
    clearLiveErrors: liveErrors.remove,
    /** Call this when the device is online again: most errors come from being offline, and others are reported again. */
    clearErrors: errors.clear,
  };
}
