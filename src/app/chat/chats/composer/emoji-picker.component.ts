import { Component, computed, input, output } from '@angular/core';

import { MenuKeysDirective } from '../../../shared/layers/menu-keys.directive';
import { PopoverComponent } from '../../../shared/layers/popover.component';
import type { ChatsTopic } from '../chats.topic';

/** Emoji for the text or for a reaction. The user can keep typing while it is open for the text. */
@Component({
  selector: 'app-emoji-picker',
  imports: [MenuKeysDirective, PopoverComponent],
  host: { class: 'chat-emoji-picker' },
  template: `
    @let texts = chats().scene.texts();
    <app-popover
      [label]="texts.emoji"
      [closeLabel]="texts.closeEmoji"
      [beside]="composer()"
      [above]="true"
      [modal]="isReacting()"
      [veiled]="isReacting()"
      (closed)="chats().layers.close()"
    >
      <div class="head">
        <strong>{{ texts.emoji }}</strong>
        <button type="button" class="icon-button" [attr.aria-label]="texts.closeEmoji" (click)="chats().layers.close()">
          <span aria-hidden="true">×</span>
        </button>
      </div>
      <div class="grid" appMenuKeys>
        @for (emoji of chats().composer.quickEmojiOptions(); track emoji) {
          <button type="button" (click)="picked.emit(emoji)">{{ emoji }}</button>
        }
      </div>
    </app-popover>
  `,
  styles: `
    .head {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-left: var(--space-2);
    }

    .grid {
      position: relative;
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(44px, 1fr));
      width: min(344px, 100vw - 4 * var(--space-2));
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

    .grid button:focus-visible {
      outline-offset: -3px;
    }

    .grid button:hover {
      background: var(--ground);
    }
  `,
})
export class EmojiPickerComponent {
  readonly chats = input.required<ChatsTopic>();
  /** The picker opens above this element. */
  readonly composer = input.required<HTMLElement>();
  readonly picked = output<string>();

  protected readonly isReacting = computed(() => this.chats().layers.reactionTargetMessage() !== undefined);
}
