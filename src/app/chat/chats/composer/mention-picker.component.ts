import { Component, computed, inject, input, output } from '@angular/core';

import { translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { buildInitials } from '../../../core/names/initials';
import { PersonComponent } from '../../../shared/person.component';
import type { ChatsTopic } from '../chats.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import type { ChatMentionCandidate } from '../people/mention-candidates.rules';
import { mentionMaxRecipients } from './mention-picker.topic';

@Component({
  selector: 'app-mention-picker',
  imports: [PersonComponent],
  host: { class: 'chat-mention-picker', '(pointerdown)': '$event.preventDefault()' },
  template: `
    @let mentions = chats().composer.mentions;
    @let texts = chats().scene.texts();
    <p class="head small">
      <strong>{{ texts.mentionSomeone }}</strong>
      <span class="numbers">{{ mentions.chosen() }}/{{ most }}</span>
    </p>
    <div role="listbox" [attr.aria-label]="texts.mentionSomeone">
      @if (mentions.mentionAllCandidateVisible()) {
        <button
          type="button"
          role="option"
          [attr.aria-selected]="mentions.mentionHighlightedIndex() === 0"
          (click)="emitCursor(mentions.selectMentionAll())"
        >
          <span class="all" aria-hidden="true">@</span>
          <span class="words">
            <strong>{{ texts.mentionAll }}</strong>
            <span class="small">{{ texts.mentionAllMeans }}</span>
          </span>
        </button>
      }
      @for (person of people(); track person.candidate.userId) {
        <button
          type="button"
          role="option"
          [attr.aria-selected]="mentions.mentionHighlightedIndex() === person.index"
          (click)="emitCursor(mentions.selectMentionCandidate(person.candidate))"
        >
          <app-person
            [name]="person.candidate.displayName"
            [userId]="person.candidate.userId"
            [initials]="person.initials"
            [photoUrl]="person.avatarUrl"
            (photoFailed)="avatars.markAvatarLoadFailed($event)"
          />
          <span class="words">
            <strong class="one-line">{{ person.called }}</strong>
            <span class="small one-line">{{ person.about }}</span>
          </span>
        </button>
      }
    </div>
    @if (people().length === 0 && !mentions.mentionAllCandidateVisible()) {
      <p class="small none" role="status">
        {{
          mentions.mentionPickerLoading() ? texts.loadingPeople : (mentions.mentionPickerError() ?? texts.noPeopleFound)
        }}
      </p>
    }
    @if (mentions.chosen() >= most) {
      <p class="small none">{{ texts.mentionLimit }}</p>
    }
  `,
  styles: `
    :host {
      position: absolute;
      z-index: 7;
      right: var(--space-3);
      bottom: calc(100% + 6px);
      left: var(--space-3);
      display: block;
      max-width: 440px;
      padding: var(--space-2);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
    }

    .head {
      display: flex;
      justify-content: space-between;
      padding: var(--space-1) var(--space-2);
      color: var(--ink-soft);
    }

    [role='listbox'] {
      max-height: min(232px, 45dvh);
      overflow-y: auto;
      overscroll-behavior: contain;
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      width: 100%;
      min-height: 48px;
      padding: var(--space-1) var(--space-2);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      text-align: left;
    }

    button[aria-selected='true'],
    button:hover {
      background: var(--primary-wash);
    }

    .words {
      display: grid;
      min-width: 0;
    }

    .words .small,
    .none {
      color: var(--ink-soft);
    }

    .none {
      padding: var(--space-2);
    }

    .all {
      display: grid;
      place-items: center;
      width: 34px;
      height: 34px;
      border-radius: 50%;
      background: var(--ink);
      color: var(--surface);
      font-weight: var(--weight-card);
    }
  `,
})
export class MentionPickerComponent {
  readonly chats = input.required<ChatsTopic>();
  /** Emits the position of the cursor after the inserted name. */
  readonly picked = output<number>();

  protected readonly most = mentionMaxRecipients;
  protected readonly avatars = inject(ChatPlayerAvatarService);
  protected readonly people = computed(() => {
    const { mentions } = this.chats().composer;
    const first = mentions.mentionAllCandidateVisible() ? 1 : 0;
    const translate = (label: string) => translateRoundAndDivisionLabels(label, this.chats().scene.language());
    return mentions.mentionPickerCandidates().map((candidate, index) => ({
      candidate,
      called: translate(candidate.mentionLabel),
      index: index + first,
      about: translate(candidate.secondaryLabel),
      initials: buildInitials(candidate.displayName),
      avatarUrl: this.getMentionCandidateAvatarUrl(candidate),
    }));
  });

  protected emitCursor(cursor: number | undefined): void {
    if (cursor !== undefined) this.picked.emit(cursor);
  }

  private getMentionCandidateAvatarUrl({ userId, displayName, avatarUrl }: ChatMentionCandidate): string {
    return this.avatars.getAvatarUrl({ userId, displayName, explicitAvatarUrl: avatarUrl });
  }
}
