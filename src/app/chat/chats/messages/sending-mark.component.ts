import { Component, input } from '@angular/core';

import type { ChatTexts } from '../texts/chat.texts';

/** A spinner beside the time of a message that is not stored yet. */
@Component({
  selector: 'app-sending-mark',
  template: `
    <span class="waiting" role="img" [attr.aria-label]="texts().sending"></span>
    <span class="late" aria-hidden="true">{{ texts().messageSending }}</span>
  `,
  styles: `
    :host {
      display: contents;
    }

    .waiting {
      width: 8px;
      height: 8px;
      border: 1.5px solid;
      border-right-color: transparent;
      border-radius: 50%;
      animation: turn 1s linear infinite;
    }

    /* Appears with a delay, because most messages are stored faster. */
    .late {
      max-width: 0;
      overflow: hidden;
      white-space: nowrap;
      animation: late 0s 1.5s forwards;
    }

    @keyframes late {
      to {
        max-width: none;
      }
    }

    @keyframes turn {
      to {
        transform: rotate(1turn);
      }
    }
  `,
})
export class SendingMarkComponent {
  readonly texts = input.required<ChatTexts>();
}
