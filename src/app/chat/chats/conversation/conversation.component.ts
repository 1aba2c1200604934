import { Component, computed, input, signal } from '@angular/core';

import { getReadOnlyComposerLabel, isArchived } from '../channels/channel-labels.rules';
import { getMessageDateDividerLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import { ComposerComponent } from '../composer/composer.component';
import { UnsentComponent } from '../composer/unsent.component';
import { QuickActionsComponent } from '../match-actions/quick-actions.component';
import { ConversationHeaderComponent } from './conversation-header.component';
import { MessageViewportComponent } from './message-viewport.component';

@Component({
  selector: 'app-conversation',
  imports: [
    ComposerComponent,
    ConversationHeaderComponent,
    MessageViewportComponent,
    QuickActionsComponent,
    UnsentComponent,
  ],
  template: `
    <app-conversation-header [chats]="chats()" />
    <app-message-viewport [chats]="chats()" (endLeft)="isReadingBack.set($event)" />
    @if (searchedBackTo(); as day) {
      <p class="reach small" role="status">
        @if (chats().conversation.isSearchingBack()) {
          {{ chats().scene.texts().searchingBack }}
        } @else {
          {{ chats().scene.texts().searchedBackTo(day) }}
          <button type="button" class="button link small" (click)="chats().conversation.searchFurtherBack()">
            {{ chats().scene.texts().searchFurtherBack }}
          </button>
        }
      </p>
    }
    <!-- No message field while a requested channel loads. -->
    @if (chats().selection.activeChannelId()) {
      <footer>
        <app-quick-actions [class.away]="isReadingBack()" [chats]="chats()" />
        @if (readOnlyLabel(); as reason) {
          <div class="read-only small">
            <p>{{ reason }}</p>
            @if (unsent(); as content) {
              <app-unsent
                [content]="content"
                [texts]="chats().scene.texts()"
                (saved)="chats().composer.saveUnsent($event)"
              />
            }
          </div>
        } @else {
          <app-composer [chats]="chats()" />
        }
      </footer>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      grid-template-rows: auto minmax(0, 1fr) auto;
      min-height: 0;
    }

    app-message-viewport,
    .reach {
      grid-area: 2 / 1;
    }

    .reach {
      z-index: 3;
      display: flex;
      flex-wrap: wrap;
      place-content: center;
      align-items: center;
      align-self: start;
      gap: 0 var(--space-3);
      min-height: var(--touch, 44px);
      padding: var(--space-1) var(--space-4);
      border-bottom: 1px solid var(--line);
      background: var(--surface);
      color: var(--ink-soft);
    }

    footer {
      grid-row: 3;
      position: relative;
      z-index: 4;
    }

    /* While the user reads older messages, the button would cover them. */
    .away {
      visibility: hidden;
      opacity: 0;
    }

    .read-only {
      padding: var(--space-4);
      border-top: 1px solid var(--line);
      background: var(--surface);
      color: var(--ink-soft);
      text-align: center;
    }
  `,
})
export class ConversationComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly isReadingBack = signal(false);
  /** The day of the oldest searched message. Undefined if there are no older messages. */
  protected readonly searchedBackTo = computed(() => {
    const { conversation, scene, view } = this.chats();
    const oldest = conversation.searchedBackTo();
    return oldest && getMessageDateDividerLabel(oldest, view.today(), scene.language(), scene.texts());
  });
  protected readonly unsent = computed(() => {
    const { composer, selection } = this.chats();
    return composer.unsentIn(selection.activeChannelId());
  });
  protected readonly readOnlyLabel = computed(() => {
    const { scene, selection, composer } = this.chats();
    const channel = selection.activeChannel();
    const isOpen = !channel || (!isArchived(channel) && composer.canWriteActiveChannel());
    return isOpen ? '' : getReadOnlyComposerLabel(channel, scene.texts());
  });
}
