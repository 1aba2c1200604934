import { Component, computed, input, linkedSignal, output } from '@angular/core';

import { copyTextToClipboard } from '../messages/clipboard';
import type { ChatTexts } from '../texts/chat.texts';
import type { UnsentContent, UnsentFile } from './composer.topic';

/** What can't be sent any more, with buttons to copy the text and to save the files. */
@Component({
  selector: 'app-unsent',
  template: `
    <p class="small soft">{{ texts().unsent }}</p>
    @if (text(); as text) {
      <blockquote>{{ text }}</blockquote>
      <button type="button" class="button quiet" (click)="copy()">
        {{ isCopied() ? texts().copied : texts().copy }}
      </button>
    }
    @for (file of content().files; track file.id) {
      @if (file.url) {
        <img [src]="file.url" [alt]="file.name" />
      } @else {
        <p class="name">{{ file.name }}</p>
      }
      <button type="button" class="button quiet" (click)="saved.emit(file)">{{ texts().saveFile }}</button>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
      justify-items: center;
      box-sizing: border-box;
      width: min(100%, 420px);
      max-height: 50vh;
      margin: var(--space-3) auto 0;
      overflow-y: auto;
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

    img {
      max-width: 100%;
      max-height: 24vh;
      border-radius: var(--corner-control);
    }

    .name {
      max-width: 100%;
      overflow-wrap: anywhere;
    }
  `,
})
export class UnsentComponent {
  readonly content = input.required<UnsentContent>();
  readonly texts = input.required<ChatTexts>();
  readonly saved = output<UnsentFile>();

  protected readonly text = computed(() => this.content().text);
  protected readonly isCopied = linkedSignal({ source: this.text, computation: () => false });

  protected async copy(): Promise<void> {
    await copyTextToClipboard(this.text()).then(
      () => this.isCopied.set(true),
      () => undefined,
    );
  }
}
