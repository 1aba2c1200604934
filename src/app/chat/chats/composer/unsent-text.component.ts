import { Component, input, linkedSignal } from '@angular/core';

import { copyTextToClipboard } from '../messages/clipboard';
import type { ChatTexts } from '../texts/chat.texts';

/** A draft that can't be sent any more, with a button to copy it. */
@Component({
  selector: 'app-unsent-text',
  template: `
    <p class="small soft">{{ texts().unsent }}</p>
    <blockquote>{{ text() }}</blockquote>
    <button type="button" class="button quiet" (click)="copy()">
      {{ isCopied() ? texts().copied : texts().copy }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
      justify-items: center;
      width: min(100%, 420px);
      margin: var(--space-3) auto 0;
    }

    blockquote {
      box-sizing: border-box;
      width: 100%;
      max-height: 30vh;
      margin: 0;
      padding: var(--space-3) var(--space-4);
      overflow-y: auto;
      border-radius: var(--corner-control);
      background: var(--ground);
      color: var(--ink);
      overflow-wrap: anywhere;
      text-align: left;
      white-space: pre-wrap;
      user-select: text;
    }
  `,
})
export class UnsentTextComponent {
  readonly text = input.required<string>();
  readonly texts = input.required<ChatTexts>();

  protected readonly isCopied = linkedSignal({ source: this.text, computation: () => false });

  protected async copy(): Promise<void> {
    await copyTextToClipboard(this.text()).then(
      () => this.isCopied.set(true),
      () => undefined,
    );
  }
}
