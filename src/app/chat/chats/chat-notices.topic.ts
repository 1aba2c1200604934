import { DestroyRef, inject, linkedSignal, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';

const successShownForMs = 3200;

export type ChatNoticesTopic = ReturnType<typeof chatNoticesTopic>;

/** The one error line and the one success line of a conversation; another conversation begins without them. */
export function chatNoticesTopic(conversation: Signal<string>) {
  const chatModerationError = linkedSignal<string, string | null>({ source: conversation, computation: () => null });
  const chatReportMessage = linkedSignal<string, string | null>({ source: conversation, computation: () => null });
  let passing: ReturnType<typeof setTimeout> | undefined;
  inject(DestroyRef).onDestroy(() => clearTimeout(passing));

  function clear(): void {
    chatModerationError.set(null);
    chatReportMessage.set(null);
  }

  return {
    chatModerationError: chatModerationError.asReadonly(),
    chatReportMessage: chatReportMessage.asReadonly(),
    clear,
    /** The failure's own words, where it has any. */
    fail: (error: unknown, fallback: string): void => chatModerationError.set(failureText(error, fallback)),
    say: (error: string): void => chatModerationError.set(error),
    succeed(message: string): void {
      clear();
      chatReportMessage.set(message);
      clearTimeout(passing);
      passing = setTimeout(() => chatReportMessage.set(null), successShownForMs);
    },
  };
}
