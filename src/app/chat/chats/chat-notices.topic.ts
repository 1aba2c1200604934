import { DestroyRef, inject, linkedSignal, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';

const successShownForMs = 3200;

export type ChatNoticesTopic = ReturnType<typeof chatNoticesTopic>;

export function chatNoticesTopic(conversation: Signal<string>) {
  const chatModerationError = linkedSignal<string, string | null>({ source: conversation, computation: () => null });
  const chatReportMessage = linkedSignal<string, string | null>({ source: conversation, computation: () => null });
  let timer: ReturnType<typeof setTimeout> | undefined;
  inject(DestroyRef).onDestroy(() => clearTimeout(timer));

  function clear(): void {
    chatModerationError.set(null);
    chatReportMessage.set(null);
  }

  return {
    conversation,
    chatModerationError: chatModerationError.asReadonly(),
    chatReportMessage: chatReportMessage.asReadonly(),
    clear,
    /** Null removes the last error. */
    showError(error: string | null): void {
      clear();
      chatModerationError.set(error);
    },
    /** Shows `fallback` if the error has no text for users. */
    fail: (error: unknown, fallback: string): void => chatModerationError.set(failureText(error, fallback)),
    say: (error: string): void => chatModerationError.set(error),
    succeed(message: string): void {
      clear();
      chatReportMessage.set(message);
      clearTimeout(timer);
      timer = setTimeout(() => chatReportMessage.set(null), successShownForMs);
    },
  };
}
