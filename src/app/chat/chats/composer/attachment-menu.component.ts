import { Component, input } from '@angular/core';

import { MenuKeysDirective } from '../../../shared/layers/menu-keys.directive';
import { PopoverComponent } from '../../../shared/layers/popover.component';
import type { ChatsTopic } from '../chats.topic';

@Component({
  selector: 'app-attachment-menu',
  imports: [MenuKeysDirective, PopoverComponent],
  host: { class: 'chat-attachment-menu' },
  template: `
    @let composer = chats().composer;
    @let settings = composer.settings();
    @let texts = chats().scene.texts();
    <app-popover
      [label]="texts.add"
      [closeLabel]="texts.closeAttachments"
      [beside]="button()"
      [above]="true"
      [fromLeft]="true"
      (closed)="chats().layers.close()"
    >
      <div class="menu" appMenuKeys>
        <strong class="small">{{ texts.add }}</strong>
        @if (settings.attachmentsEnabled) {
          <button type="button" (click)="image.click()">
            <span class="icon" aria-hidden="true">🖼️</span>
            <span class="words">
              <strong>{{ texts.image }}</strong>
              <span class="small">{{ texts.imageLimit(settings.imageMaxSizeMb) }}</span>
            </span>
          </button>
          <button type="button" (click)="document.click()">
            <span class="icon" aria-hidden="true">📄</span>
            <span class="words">
              <strong>{{ texts.document }}</strong>
              <span class="small">{{ texts.documentLimit(settings.documentMaxSizeMb) }}</span>
            </span>
          </button>
        } @else {
          <p class="small">{{ texts.attachmentsDisabled }}</p>
        }
      </div>
    </app-popover>
    <input
      #image
      type="file"
      hidden
      [accept]="settings.allowedImageMimeTypes.join(',')"
      (change)="composer.onChatAttachmentSelected(image.files?.[0])"
    />
    <input
      #document
      type="file"
      hidden
      [accept]="settings.allowedDocumentMimeTypes.join(',')"
      (change)="composer.onChatAttachmentSelected(document.files?.[0])"
    />
  `,
  styles: `
    :host {
      display: contents;
    }

    .menu {
      display: grid;
      width: 234px;
    }

    .menu > .small {
      padding: var(--space-1) var(--space-2);
      color: var(--ink-soft);
    }

    .menu button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 56px;
      padding: 0 var(--space-2);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      text-align: left;
    }

    .menu button:hover {
      background: var(--ground);
    }

    .icon {
      font-size: 24px;
    }

    .words {
      display: grid;
    }

    .words .small {
      color: var(--ink-soft);
    }
  `,
})
export class AttachmentMenuComponent {
  readonly chats = input.required<ChatsTopic>();
  /** The menu opens above this button. */
  readonly button = input.required<HTMLElement>();
}
