import { Component, input } from '@angular/core';

import { defaultEmojiOptions } from '../../../domain/chat/messages/quick-emojis';
import { ValueDirective } from '../../../shared/value.directive';
import type { ChatSettingsTopic } from './chat-settings.topic';

/** The emojis beside the message field of every chat: the app's, and the league's own. */
@Component({
  selector: 'app-emoji-card',
  imports: [ValueDirective],
  template: `
    @let words = settings().texts().emojis;
    @let own = settings().settings().customEmojis;
    <div>
      <h3 class="card-title">{{ words.title }}</h3>
      <p class="soft">{{ words.body }}</p>
    </div>
    <div class="group">
      <h4>Emojis da app</h4>
      <ul aria-label="Emojis da app">
        @for (emoji of appEmojis; track emoji) {
          <li>{{ emoji }}</li>
        }
      </ul>
    </div>
    <div class="group">
      <h4>Emojis adicionados</h4>
      @if (own.length > 0) {
        <ul aria-label="Emojis adicionados manualmente">
          @for (emoji of own; track emoji) {
            <li>
              <button
                type="button"
                class="act"
                [title]="words.remove"
                [attr.aria-label]="words.remove + ' ' + emoji"
                [disabled]="saving()"
                (click)="settings().removeAdminChatCustomEmoji(emoji)"
              >
                {{ emoji }} <span aria-hidden="true">×</span>
              </button>
            </li>
          }
        </ul>
      } @else {
        <p class="soft small">Sem emojis adicionados.</p>
      }
    </div>
    <form (submit)="$event.preventDefault(); settings().addAdminChatCustomEmoji()">
      <input
        class="input"
        maxlength="80"
        autocomplete="off"
        [placeholder]="words.placeholder"
        [attr.aria-label]="words.placeholder"
        [appValue]="settings().emojiText()"
        [disabled]="saving() || !settings().hasRoom()"
        (appValueChange)="settings().typeEmoji($event)"
      />
      <button class="button quiet" [disabled]="saving() || !settings().hasRoom() || !settings().emojiText()">
        {{ words.add }}
      </button>
    </form>
  `,
  styles: `
    :host,
    .group {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .group {
      gap: var(--space-2);
    }

    h4 {
      margin: 0;
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
    }

    ul {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1) var(--space-2);
      font-size: 20px;
    }

    .act {
      gap: var(--space-1);
      font-size: 18px;
    }

    form {
      display: flex;
      gap: var(--space-2);
    }

    .input {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class EmojiCardComponent {
  readonly settings = input.required<ChatSettingsTopic>();
  readonly saving = input(false);

  protected readonly appEmojis = defaultEmojiOptions;
}
