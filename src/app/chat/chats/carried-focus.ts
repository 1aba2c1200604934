import { afterRenderEffect, ElementRef, inject } from '@angular/core';

import type { ChatViewTopic } from './chat-view.topic';

/** On a narrow screen, the list and the conversation replace each other. Moves the focus to the visible one. */
export function carriedFocus(view: ChatViewTopic): void {
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let wasAlone = false;
  afterRenderEffect(() => {
    const isAlone = view.isConversationAlone();
    if (isAlone === wasAlone) return;
    wasAlone = isAlone;
    if (!page.contains(document.activeElement)) return;
    const next = isAlone ? 'app-message-viewport .viewport' : 'app-channel-list .row.active';
    page.querySelector<HTMLElement>(next)?.focus({ preventScroll: true });
  });
}
