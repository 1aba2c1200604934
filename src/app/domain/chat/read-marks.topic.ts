import { untracked } from '@angular/core';

import { retried, untilLoaded } from '../../core/connection/retries';
import type { ChatReadMark } from '../../core/data/chat/chat-read-state.record';
import { injectDataService } from '../../core/data/lazy-data-service';
import { inTurn } from '../../core/tools/in-turn';
import { userCache } from '../../core/tools/user-cache';
import { mapCell } from './map-cell';

/** The pause between two marks while the user goes on reading. Only the newest is stored. */
const pauseBetween = 20_000;

/**
 * Read marks that the server does not have yet, one for each channel. The device keeps them until then, also if the app is
 * closed. `isCurrent` returns false for a mark of a deleted channel with the same id. `refused` is called when the server
 * will never accept a mark.
 */
export function readMarksTopic(
  userId: string,
  isCurrent: (mark: ChatReadMark) => boolean,
  refused: (mark: ChatReadMark, error: unknown) => void,
) {
  const data = injectDataService();
  const start = `read mark ${userId} `;
  const kept = userCache.names().flatMap((name) => {
    const mark = userId && name.startsWith(start) ? userCache.read<ChatReadMark>(name) : undefined;
    return mark ? [[mark.channelId, mark] as const] : [];
  });
  const waiting = mapCell<ChatReadMark>(kept);
  const takeTurn = inTurn();
  let pausing: ReturnType<typeof setTimeout> | undefined;

  const newest = (channelId: string) => untracked(() => waiting.get(channelId));

  function forget(mark: ChatReadMark): void {
    if (newest(mark.channelId) !== mark) return;
    userCache.remove(start + mark.channelId);
    waiting.remove(mark.channelId);
  }

  /** Stores the newest mark of a channel, as soon as there is a connection. */
  async function store(channelId: string): Promise<void> {
    const { markChatChannelReadV2 } = await untilLoaded(data);
    let sent: ChatReadMark | undefined;
    try {
      await retried('sent', async () => {
        sent = newest(channelId);
        if (sent && isCurrent(sent)) await markChatChannelReadV2(sent);
      });
    } catch (error) {
      if (sent) refused(sent, error);
    }
    if (sent) forget(sent);
  }

  function storeAll(): void {
    for (const channelId of untracked(waiting.all).keys()) void takeTurn(channelId, () => store(channelId));
  }

  function storeAndPause(): void {
    pausing = undefined;
    if (untracked(waiting.all).size === 0) return;
    storeAll();
    pausing = setTimeout(storeAndPause, pauseBetween);
  }

  function storeNow(): void {
    clearTimeout(pausing);
    pausing = undefined;
    storeAll();
  }

  // A phone can end a hidden app at any time.
  const storeIfHidden = (): void => {
    if (document.hidden) storeNow();
  };
  document.addEventListener('visibilitychange', storeIfHidden);
  if (kept.length > 0) pausing = setTimeout(storeAndPause, pauseBetween);

  return {
    of: waiting.get,
    add(mark: ChatReadMark): void {
      waiting.set(mark.channelId, mark);
      userCache.write(start + mark.channelId, mark);
      if (pausing === undefined) storeAndPause();
    },
    storeNow,
    stop(): void {
      clearTimeout(pausing);
      document.removeEventListener('visibilitychange', storeIfHidden);
    },
  };
}
