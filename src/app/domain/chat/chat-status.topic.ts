import { mapCell } from './map-cell';

/** In the order in which their errors are told. */
const liveSources = {
  memberships: 'acessos aos canais',
  channels: 'lista de canais',
  notifications: 'notificações',
  mentions: 'menções',
  'mention-all': 'menções @todos',
  'active-channel': 'mensagens do canal ativo',
} as const;
export type LiveSource = keyof typeof liveSources;

/** For an error that belongs to no league. */
export const unknownContext = 'unknown';

export type ChatStatusTopic = ReturnType<typeof chatStatusTopic>;

/** What went wrong with the chat of each league or club. */
export function chatStatusTopic() {
  const errors = mapCell<string>();
  /** Where the error is about a message that could not be stored: the next one that is takes it away. */
  const unsaved = new Set<string>();
  const liveErrors = mapCell<Partial<Record<LiveSource, string>>>();
  // Most of what failed did so without a connection; what still fails tells so again.
  window.addEventListener('online', errors.clear);

  function getErrorForLeague(key: string): string | null {
    const error = errors.get(key);
    if (error !== undefined) return error;
    const failed = liveErrors.get(key);
    if (!failed) return null;
    const told = (Object.keys(liveSources) as LiveSource[])
      .filter((source) => failed[source] !== undefined)
      .map((source) => `${liveSources[source]}: ${failed[source]}`);
    return told.length > 0 ? `Falha ao sincronizar chat em tempo real — ${told.join(' · ')}` : null;
  }

  /** Why the list can't be read, for who needn't know which part of it has failed. */
  const getReasonForLeague = (key: string): string | null =>
    errors.get(key) ?? Object.values(liveErrors.get(key) ?? {}).find((error) => error) ?? null;

  /** Why the list of channels is not known. */
  function whyUnlisted(key: string): string | undefined {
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
    whyUnlisted,
    clearError: errors.remove,
    setError(key: string, error: string): void {
      unsaved.delete(key);
      errors.set(key, error);
    },
    setSaveError(key: string, error: string): void {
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
    reset(): void {
      errors.clear();
      liveErrors.clear();
    },
  };
}
