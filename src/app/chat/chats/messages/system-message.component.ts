import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import { systemMessageView } from '../../../domain/chat/workflow/system-message-view.rules';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import { LinkedTextComponent } from './linked-text.component';
import type { MessageRow } from './message-list.rules';

/** What the app itself tells a channel. */
@Component({
  selector: 'app-system-message',
  imports: [LinkedTextComponent],
  host: { '[class]': 'view().tone', '[class.announcement]': "message().systemKind === 'announcement'" },
  template: `
    <span class="icon" aria-hidden="true">{{ view().icon }}</span>
    <div class="words">
      @if (lines().title; as title) {
        <strong>{{ title }}</strong>
      }
      <app-linked-text [text]="lines().text" />
    </div>
    <time class="numbers" [attr.datetime]="message().createdAt || message().sentAt">{{ time() }}</time>
  `,
  styles: `
    :host {
      --tone: var(--ink-faint);
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto;
      gap: 2px var(--space-3);
      box-sizing: border-box;
      width: min(100%, 560px);
      margin: 0 auto;
      padding: var(--space-3) var(--space-4);
      border-left: 5px solid var(--tone);
      border-radius: var(--corner-control);
      background: var(--surface);
      box-shadow: var(--shadow-card);
    }

    :host(.schedule) {
      --tone: var(--primary-fill);
    }

    :host(.result) {
      --tone: var(--good);
    }

    :host(.warning) {
      --tone: #e08a00;
    }

    :host(.archive) {
      --tone: var(--ink);
    }

    .icon {
      font-size: 20px;
      line-height: 1.2;
    }

    .words {
      display: grid;
      gap: 2px;
      color: var(--ink-soft);
      overflow-wrap: anywhere;
    }

    strong {
      color: var(--ink);
      font-weight: var(--weight-card);
    }

    time {
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      line-height: 1.8;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SystemMessageComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly row = input.required<MessageRow>();

  protected readonly message = computed(() => this.row().message);
  protected readonly view = computed(() => systemMessageView(this.chats().scene.language(), this.message()));
  protected readonly time = computed(() => getMessageTimeLabel(this.message(), this.chats().scene.language()));
  /** The first of several lines is the heading; blank lines between the others only part them. */
  protected readonly lines = computed(() => {
    const { text } = this.view();
    const [title = '', ...rest] = text.split('\n');
    const body = rest.join('\n').trim();
    return body ? { title, text: body.replace(/\n{2,}/g, '\n') } : { title: '', text };
  });
}
