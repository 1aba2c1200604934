import { Component, computed, input, output } from '@angular/core';

import type { ChatAttachment } from '../../../core/data/chat/chat-message.record';
import { getAttachmentMeta, getAttachmentPreviewUrl } from '../composer/composer.rules';
import type { ChatTexts } from '../texts/chat.texts';
import { safeAddress } from './safe-address';

@Component({
  selector: 'app-attachment-card',
  host: { '[class.image]': "attachment().type === 'image'" },
  template: `
    @let file = attachment();
    @if (file.type === 'image') {
      <button
        type="button"
        class="picture"
        [disabled]="!address()"
        [attr.aria-label]="file.name"
        (click)="opened.emit()"
      >
        @if (preview(); as source) {
          <img [src]="source" [alt]="file.name" loading="lazy" decoding="async" draggable="false" />
        } @else {
          <span aria-hidden="true">🖼️</span>
        }
      </button>
    } @else {
      <span class="icon" aria-hidden="true">📄</span>
      <span class="words">
        <strong class="one-line">{{ file.name }}</strong>
        <span class="small one-line">{{ meta() }}</span>
      </span>
      @if (address(); as target) {
        <a class="open" [href]="target" target="_blank" rel="noopener noreferrer">{{ texts().open }}</a>
      } @else {
        <span class="small">{{ texts().fileUnavailable }}</span>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-width: 0;
      padding: var(--space-2);
      border-radius: var(--corner-control);
      background: rgb(11 27 51 / 6%);
    }

    :host(.image) {
      width: min(360px, 66vw);
      /* The text below the picture can be wider. */
      min-width: 100%;
      aspect-ratio: 1;
      padding: 0;
      overflow: hidden;
    }

    .picture {
      display: grid;
      place-items: center;
      width: 100%;
      height: 100%;
      padding: 0;
      border: 0;
      border-radius: inherit;
      background: transparent;
      font-size: 40px;
    }

    .picture:focus-visible {
      outline-offset: -3px;
    }

    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    .icon {
      font-size: 26px;
    }

    .words {
      display: grid;
      flex: 1;
      min-width: 0;
    }

    .open {
      display: inline-flex;
      align-items: center;
      min-height: 44px;
      padding: 0 var(--space-2);
      color: inherit;
      font-weight: var(--weight-card);
    }

    @media (width <= 820px) {
      :host(.image) {
        width: min(430px, 66vw);
        min-height: 280px;
        max-height: max(280px, 45vh);
      }
    }
  `,
})
export class AttachmentCardComponent {
  readonly attachment = input.required<ChatAttachment>();
  readonly texts = input.required<ChatTexts>();
  readonly opened = output();

  protected readonly address = computed(() => safeAddress(this.attachment().url || this.attachment().thumbnailUrl));
  protected readonly preview = computed(() => safeAddress(getAttachmentPreviewUrl(this.attachment())));
  protected readonly meta = computed(() => getAttachmentMeta(this.attachment(), this.texts()));
}
