import { Component, computed, effect, ElementRef, inject, input, untracked, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addOutline, happyOutline, send } from 'ionicons/icons';

import type { ChatsTopic } from '../chats.topic';
import { AttachmentMenuComponent } from './attachment-menu.component';
import { getAttachmentMeta, getAttachmentPreviewUrl, getMessageTextForReply } from './composer.rules';
import { EmojiPickerComponent } from './emoji-picker.component';
import { MentionPickerComponent } from './mention-picker.component';

/** The access rules refuse longer messages. */
const longestMessage = 4000;

/** The field for messages. The user can keep typing while a message is being sent. */
@Component({
  selector: 'app-composer',
  imports: [AttachmentMenuComponent, EmojiPickerComponent, IonIcon, MentionPickerComponent],
  host: { class: 'chat-composer' },
  templateUrl: './composer.component.html',
  styleUrl: './composer.component.css',
})
export class ComposerComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly textBox = viewChild.required<ElementRef<HTMLTextAreaElement>>('textBox');

  private fittedText = '';
  protected readonly longestMessage = longestMessage;

  protected readonly icons = { add: addOutline, emoji: happyOutline, send };
  protected readonly reply = computed(() => {
    const { composer, scene } = this.chats();
    const message = composer.selectedReplyMessage();
    return (
      message && {
        title: scene.texts().replyingTo(message.senderName),
        text: getMessageTextForReply(message, scene.language()),
      }
    );
  });
  protected readonly attachment = computed(() => {
    const { composer, scene } = this.chats();
    const chosen = composer.draftAttachment();
    return (
      chosen && {
        name: chosen.name,
        meta: getAttachmentMeta(chosen, scene.texts()),
        preview: getAttachmentPreviewUrl(chosen),
      }
    );
  });

  constructor() {
    // Update the field when another conversation opens, and when the draft is sent.
    effect(() => {
      this.showText();
      requestAnimationFrame(() => this.resizeComposerTextarea());
    });
    // Focus the field for a reply.
    effect(() => {
      if (this.chats().composer.selectedReplyMessage()) untracked(() => this.focusAt());
    });
  }

  /** Shows the draft in the field. Called directly after some inputs, because the effect would run too late. */
  private showText(): void {
    const text = this.chats().composer.composerText();
    const box = this.textBox().nativeElement;
    if (box.value !== text) box.value = text;
  }

  protected onComposerInput(): void {
    const { composer } = this.chats();
    const box = this.textBox().nativeElement;
    const text = composer.type(box.value);
    if (text !== box.value) {
      // An emoji has replaced a shortcut such as ":)". The cursor stays behind it.
      const behind = box.value.length - box.selectionStart;
      box.value = text;
      box.selectionStart = box.selectionEnd = text.length - behind;
    }
    composer.mentions.updateActiveMentionQuery(text, box.selectionStart);
  }

  protected onComposerCursorInteraction(): void {
    const box = this.textBox().nativeElement;
    this.chats().composer.mentions.updateActiveMentionQuery(box.value, box.selectionStart);
  }

  protected onComposerKeydown(event: KeyboardEvent): void {
    const { composer } = this.chats();
    const { mentions } = composer;
    // The keyboard handles this key itself. Some Android keyboards send a real Enter before they have ended the word.
    if (event.keyCode === 229) return;
    if (mentions.mentionPickerOpen() && this.movesInPicker(event)) return event.preventDefault();
    if (event.key !== 'Enter' || event.shiftKey) return;
    if (!composer.canSendMessage()) return;
    event.preventDefault();
    this.sendText();
  }

  private movesInPicker({ key }: KeyboardEvent): boolean {
    const { mentions } = this.chats().composer;
    if (key === 'ArrowDown') mentions.moveMentionHighlight(1);
    else if (key === 'ArrowUp') mentions.moveMentionHighlight(-1);
    else if (key === 'Escape') mentions.closeMentionPicker();
    else if (key === 'Enter' || key === 'Tab') {
      const cursor = mentions.selectHighlighted();
      if (cursor === undefined) return false;
      this.focusAt(cursor);
    } else return false;
    return true;
  }

  private sendText(): void {
    void this.chats().composer.sendMessage();
    this.showText();
  }

  protected send(): void {
    this.sendText();
    this.textBox().nativeElement.focus({ preventScroll: true });
  }

  protected pickEmoji(emoji: string): void {
    const cursor = this.chats().composer.appendEmojiToComposer(emoji, this.textBox().nativeElement.selectionStart);
    if (cursor !== undefined) this.focusAt(cursor);
  }

  /** Focuses the field with the cursor at this position, or at the end of the text. */
  protected focusAt(cursor?: number): void {
    this.showText();
    const box = this.textBox().nativeElement;
    const position = cursor ?? box.value.length;
    // Set the cursor at once: in the next frame, the user may already have typed more.
    box.setSelectionRange(position, position);
    const focus = () => box.focus({ preventScroll: true });
    focus();
    // A layer that closes now can still take the focus.
    requestAnimationFrame(focus);
  }

  private resizeComposerTextarea(): void {
    const box = this.textBox().nativeElement;
    const isContinued = this.fittedText !== '' && box.value.startsWith(this.fittedText);
    this.fittedText = box.value;
    // Avoid a layout change for text that still fits.
    if (isContinued && box.scrollHeight <= box.clientHeight) return;
    box.style.height = 'auto';
    if (box.value) box.style.height = `${box.scrollHeight}px`;
  }
}
