import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import { systemMessageView } from '../../../domain/match-workflow/messages/system-message-view.rules';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { SlowLineComponent } from '../../../shared/slow-line.component';
import { isArchived } from '../channels/channel-labels.rules';
import { getMessageDateDividerLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import { FriendlyMatchCardComponent } from '../friendly/friendly-match-card.component';
import { messageGestures } from '../messages/message-gestures';
import { getSafeMessageDomId, type MessageRow } from '../messages/message-rows.rules';
import { PublishedMatchCardComponent } from '../messages/published-match-card.component';
import { SystemMessageComponent } from '../messages/system-message.component';
import { UserMessageComponent } from '../messages/user-message.component';
import { keptInPlace } from './kept-in-place';

/** Within this distance from the top, older messages load. */
const readAheadFrom = 160;

/** Beyond this distance from the end, the floating button would cover messages. */
const clearOfActions = 16;

interface KnownRows {
  readonly channelId: string;
  /** Undefined until they are loaded. */
  readonly rows: readonly MessageRow[] | undefined;
}

/** The scrollable list of messages of the open conversation. */
@Component({
  selector: 'app-message-viewport',
  imports: [
    FeedbackLinesComponent,
    FriendlyMatchCardComponent,
    LoadFailedComponent,
    PublishedMatchCardComponent,
    SlowLineComponent,
    SystemMessageComponent,
    UserMessageComponent,
  ],
  templateUrl: './message-viewport.component.html',
  styleUrl: './message-viewport.component.css',
})
export class MessageViewportComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly endLeft = output<boolean>();

  private readonly viewport = viewChild.required<ElementRef<HTMLElement>>('viewport');
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly domId = getSafeMessageDomId;
  protected readonly emptyLabel = computed(() => {
    const { scene, selection } = this.chats();
    const channel = selection.activeChannel();
    return channel && isArchived(channel) ? scene.texts().noMessagesArchived : scene.texts().noMessages;
  });

  /** The messages of others that have arrived since the last change of the open conversation. */
  protected readonly arrived = linkedSignal<KnownRows, readonly MessageRow[]>({
    source: () => {
      const { conversation } = this.chats();
      const rows = conversation.isUnknown() ? undefined : conversation.displayedMessages();
      return { channelId: conversation.channelId(), rows };
    },
    computation: ({ channelId, rows = [] }, previous) => {
      const known = previous?.source.channelId === channelId ? previous.source.rows : undefined;
      const last = known?.at(-1);
      const place = rows.findIndex(({ id }) => id === last?.id);
      if (!known || (last && place < 0)) return [];
      return rows.slice(place + 1).filter(({ message }) => !this.chats().actions.isOwnMessage(message));
    },
  });

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const [viewport, content] = [this.viewport().nativeElement, this.content().nativeElement];
      const scrollKeeper = keptInPlace(viewport, content, () => this.reportEnd(viewport));
      destroyed.onDestroy(scrollKeeper.stop);
      viewport.addEventListener('scroll', () => this.followScroll(viewport), { passive: true });
      this.listenToGestures(content);
      this.scrollKeeper = scrollKeeper;
    });

    let channelId = '';
    let lastId: string | undefined;
    // Scroll to the end when another conversation opens, and after each message of the user.
    afterRenderEffect(() => {
      const { conversation, actions } = this.chats();
      const last = conversation.displayedMessages().at(-1);
      const isOther = conversation.channelId() !== channelId;
      const isNewOwnMessage = !!last && last.id !== lastId && untracked(() => actions.isOwnMessage(last.message));
      channelId = conversation.channelId();
      lastId = last?.id;
      if (isOther || isNewOwnMessage) this.scrollKeeper?.goToEnd();
    });

    afterRenderEffect(() => {
      const wanted = this.chats().conversation.wantedMessage();
      if (wanted) this.showInTheMiddle(wanted.id);
    });
  }

  private scrollKeeper: ReturnType<typeof keptInPlace> | undefined;

  protected publishedMatchOf({ message }: MessageRow): Match | undefined {
    const { matchPublicationKind, divisionId, matchId } = message;
    if (!matchPublicationKind || !divisionId || !matchId) return undefined;
    return this.chats().match.getPublishedMatch(divisionId, matchId);
  }

  protected spokenTextOf({ message, face }: MessageRow): string {
    const { scene, names, match } = this.chats();
    const { senderName, senderUserId, text, attachment } = message;
    if (face === 'system') return systemMessageView(scene.language(), match.cardOf(message)).text;
    return `${names.nameOf(senderUserId, senderName)}: ${text || (attachment?.name ?? '')}`;
  }

  protected dividerOf({ message }: MessageRow): string {
    const { scene, view } = this.chats();
    return getMessageDateDividerLabel(message, view.today(), scene.language(), scene.texts());
  }

  private followScroll(viewport: HTMLElement): void {
    this.reportEnd(viewport);
    if (viewport.scrollTop <= readAheadFrom) void this.chats().conversation.loadOlderMessages();
  }

  private reportEnd({ scrollTop, scrollHeight, clientHeight }: HTMLElement): void {
    this.endLeft.emit(scrollHeight - scrollTop - clientHeight > clearOfActions);
  }

  private showInTheMiddle(messageId: string): void {
    const row = this.content().nativeElement.querySelector(`#${getSafeMessageDomId(messageId)}`);
    if (row) this.scrollKeeper?.scrollToRow(row);
  }

  private listenToGestures(content: HTMLElement): void {
    const messageOf = (row: HTMLElement) =>
      this.chats()
        .conversation.displayedMessages()
        .find(({ id, face }) => face === 'user' && getSafeMessageDomId(id) === row.id)?.message;
    messageGestures(content, {
      // Ignore touches on reactions, which have their own handlers.
      rowOf: (target) =>
        target instanceof Element && !target.closest('.reactions')
          ? target.closest<HTMLElement>('app-user-message')
          : null,
      isOpen: (row) => {
        const message = messageOf(row);
        return !!message && this.chats().actions.canReactToMessage(message);
      },
      longPressed: (row) => {
        const message = messageOf(row);
        if (message) this.chats().actions.reactToMessage(message);
      },
      swiped: (row) => {
        const message = messageOf(row);
        if (message) this.chats().actions.replyToMessage(message);
      },
    });
  }
}
