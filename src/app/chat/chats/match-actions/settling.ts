import { signal } from '@angular/core';

import type { ChatNoticesTopic } from '../chat-notices.topic';

/** Returns the function `settle`, which runs one step at a time and shows its error above the messages. */
export function settling(notices: ChatNoticesTopic, failed: () => string) {
  const isSettling = signal(false);

  async function settle(step: () => Promise<unknown>): Promise<void> {
    if (isSettling()) return;
    isSettling.set(true);
    notices.clear();
    try {
      await step();
    } catch (error) {
      notices.fail(error, failed());
    } finally {
      isSettling.set(false);
    }
  }

  return { isSettling: isSettling.asReadonly(), settle };
}
