import { Component, input } from '@angular/core';

import { DialogComponent } from '../../../shared/dialog.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import type { ChatsTopic } from '../chats.topic';

@Component({
  selector: 'app-message-dialogs',
  imports: [DialogComponent, FeedbackLinesComponent],
  templateUrl: './message-dialogs.component.html',
  styles: `
    blockquote {
      margin: 0;
      padding: var(--space-3) var(--space-4);
      border-left: 3px solid var(--line);
      background: var(--ground);
      overflow-wrap: anywhere;
    }

    .reaction,
    .rule {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-3);
      min-height: 40px;
    }

    .reaction + .reaction {
      border-top: 1px solid var(--line);
    }

    .emoji {
      font-size: 24px;
    }

    .rule {
      justify-content: flex-start;
    }

    h3 {
      font-size: var(--text-body);
      font-weight: var(--weight-card);
    }
  `,
})
export class MessageDialogsComponent {
  readonly chats = input.required<ChatsTopic>();
}
