import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  input,
  output,
  viewChild,
  type ElementRef,
} from '@angular/core';

import type { ChatsTopic } from '../chats.topic';

/** The emoji of the league: for the text, or as a reaction to a message. */
@Component({
  selector: 'app-emoji-picker',
  host: { class: 'chat-emoji-picker', '[class.reacting]': 'chats().layers.reactionTargetMessage()' },
  template: `
    @let texts = chats().scene.texts();
    <button
      type="button"
      class="backdrop"
      tabindex="-1"
      [attr.aria-label]="texts.closeEmoji"
      (click)="chats().layers.close()"
    ></button>
    <div class="panel" role="dialog" [attr.aria-label]="texts.emoji">
      <div class="head">
        <strong>{{ texts.emoji }}</strong>
        <button type="button" class="icon-button" [attr.aria-label]="texts.closeEmoji" (click)="chats().layers.close()">
          <span aria-hidden="true">×</span>
        </button>
      </div>
      <div #grid class="grid">
        @for (emoji of chats().composer.quickEmojiOptions(); track emoji) {
          <button type="button" [disabled]="chats().composer.composerBusy()" (click)="picked.emit(emoji)">
            {{ emoji }}
          </button>
        }
      </div>
    </div>
  `,
  styles: `
    .backdrop {
      position: fixed;
      z-index: 6;
      inset: 0;
      border: 0;
      background: transparent;
      cursor: default;
    }

    :host(.reacting) .backdrop {
      background: rgb(11 27 51 / 32%);
      backdrop-filter: blur(3px);
    }

    .panel {
      position: absolute;
      z-index: 7;
      right: var(--space-3);
      bottom: calc(100% + 6px);
      width: min(360px, 100% - 2 * var(--space-3));
      box-sizing: border-box;
      padding: var(--space-2);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
    }

    .head {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-left: var(--space-2);
    }

    .grid {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(44px, 1fr));
      max-height: 236px;
      overflow-y: auto;
      overscroll-behavior: contain;
    }

    .grid button {
      height: 44px;
      padding: 0;
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      font-size: 24px;
    }

    .grid button:hover {
      background: var(--ground);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EmojiPickerComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly picked = output<string>();

  private readonly grid = viewChild.required<ElementRef<HTMLElement>>('grid');

  constructor() {
    afterNextRender(() => this.grid().nativeElement.querySelector('button')?.focus({ preventScroll: true }));
  }
}
