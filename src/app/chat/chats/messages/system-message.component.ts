import { Component, computed, inject, input } from '@angular/core';

import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import { speakerOf } from '../../../core/data/chat/chat-message.record';
import { chatScoreLabel } from '../../../domain/match-workflow/messages/message-parts.rules';
import { systemMessageView } from '../../../domain/match-workflow/messages/system-message-view.rules';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import { RequestActionsComponent } from '../match-actions/request-actions.component';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import { LinkedTextComponent } from './linked-text.component';
import { isBeingSent, type MessageRow } from './message-rows.rules';
import { SendingMarkComponent } from './sending-mark.component';

const requestKinds: readonly (ChatSystemMessageKind | undefined)[] = [
  'match_result_submitted',
  'reschedule_requested',
  'substitute_requested',
];

@Component({
  selector: 'app-system-message',
  imports: [LinkedTextComponent, RequestActionsComponent, SendingMarkComponent],
  host: { '[class]': 'view().tone', '[class.announcement]': "message().systemKind === 'announcement'" },
  template: `
    <span class="icon" aria-hidden="true">{{ view().icon }}</span>
    <div class="words">
      <span class="teller">{{ author() }}</span>
      @if (lines().title; as title) {
        <strong>{{ title }}</strong>
      }
      <p>
        <app-linked-text [text]="lines().text" />
        @if (lines().score; as score) {
          <strong class="numbers">{{ score }}</strong>
          <app-linked-text [text]="lines().rest" />
        }
        <span class="foot">
          <time class="numbers" [attr.datetime]="message().createdAt || message().sentAt">{{ time() }}</time>
          @if (isSending()) {
            <app-sending-mark [texts]="chats().scene.texts()" />
          }
        </span>
      </p>
    </div>
    @if (hasActions()) {
      <app-request-actions [chats]="chats()" [message]="message()" />
    }
  `,
  styles: `
    :host {
      --tone: var(--ink-faint);
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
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
      --tone: var(--primary-line);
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

    .teller {
      color: var(--good);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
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

    app-request-actions {
      grid-column: 2;
      margin-top: var(--space-2);
    }

    strong {
      color: var(--ink);
      font-weight: var(--weight-card);
    }

    p {
      display: flow-root;
    }

    .foot {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      float: right;
      margin-left: var(--space-3);
      font-size: var(--text-tiny);
      line-height: 1.8;
    }
  `,
})
export class SystemMessageComponent {
  private readonly profiles = inject(ChatPlayerAvatarService);

  readonly chats = input.required<ChatsTopic>();
  readonly row = input.required<MessageRow>();

  protected readonly message = computed(() => this.row().message);
  /** Requests have buttons only in the chat of the match. */
  protected readonly hasActions = computed(
    () => this.message().channel === 'match' && requestKinds.includes(this.message().systemKind),
  );
  protected readonly view = computed(() => {
    const { scene, match } = this.chats();
    return systemMessageView(scene.language(), match.cardOf(this.message()));
  });
  protected readonly time = computed(() => getMessageTimeLabel(this.message()));
  protected readonly isSending = computed(() => isBeingSent(this.message()));
  /** The name of the user whose action the message reports. */
  protected readonly author = computed(() => {
    const { toldByName, senderUserId = '' } = this.message();
    const name = toldByName ?? (this.profiles.getName(senderUserId) || speakerOf(this.message()));
    const { match, names } = this.chats();
    return names.nameOf(senderUserId, match.nameOf(senderUserId, name));
  });
  /** The first of several lines is the title. Blank lines are dropped. */
  protected readonly lines = computed(() => {
    const { text } = this.view();
    const [title = '', ...others] = text.split('\n');
    const body = others
      .join('\n')
      .trim()
      .replace(/\n{2,}/g, '\n');
    if (!body) return { title: '', text, score: '', rest: '' };
    const { score: sets } = this.message().step ?? {};
    const score = sets?.length && body.includes(chatScoreLabel(sets)) ? chatScoreLabel(sets) : '';
    const [before = body, ...rest] = score ? body.split(score) : [body];
    return { title, text: before, score, rest: rest.join(score) };
  });
}
