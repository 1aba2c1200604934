import { untracked } from '@angular/core';

import { retried, untilLoaded } from '../../core/connection/retries';
import type { ChatReadMark } from '../../core/data/chat/chat-read-state.record';
import { injectDataService } from '../../core/data/lazy-data-service';
import { keptRecords } from '../../core/session/kept-records';
import { inTurn } from '../../core/tools/in-turn';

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
  // The name has the prefix of `userCache`, so a sign-out deletes the marks.
  const waiting = keptRecords<ChatReadMark>('tovalo-user read mark', () => userId);
  const takeTurn = inTurn();
  let pausing: ReturnType<typeof setTimeout> | undefined;

  const newest = (channelId: string) => untracked(waiting.all).get(channelId);

  function forget(mark: ChatReadMark): void {
    if (newest(mark.channelId) === mark) waiting.put(mark.channelId, undefined);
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
  if (untracked(waiting.all).size > 0) pausing = setTimeout(storeAndPause, pauseBetween);

  return {
    of: (channelId: string): ChatReadMark | undefined => waiting.all().get(channelId),
    add(mark: ChatReadMark): void {
      waiting.put(mark.channelId, mark);
      if (pausing === undefined) storeAndPause();
    },
    storeNow,
    stop(): void {
      clearTimeout(pausing);
      document.removeEventListener('visibilitychange', storeIfHidden);
      waiting.stop();
    },
  };
}
