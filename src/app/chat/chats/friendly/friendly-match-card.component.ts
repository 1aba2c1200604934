import { Component, computed, inject, input } from '@angular/core';

import { buildInitials } from '../../../core/names/initials';
import { clock } from '../../../core/tools/clock';
import { FriendlyMatchButtonsComponent } from '../../../shared/friendly-match/friendly-match-buttons.component';
import { PersonComponent } from '../../../shared/person.component';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import type { MessageRow } from '../messages/message-rows.rules';
import { safeAddress } from '../messages/safe-address';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import {
  closedAfterStart,
  getFriendlyMatchDateLabel,
  getFriendlyMatchStatusLabel,
  getFriendlyMatchTypeLabel,
} from '../../../shared/friendly-match/friendly-match-labels.rules';

/** The live state of an announced friendly match or event. */
@Component({
  selector: 'app-friendly-match-card',
  imports: [FriendlyMatchButtonsComponent, PersonComponent],
  host: { '[class]': 'match()?.status' },
  templateUrl: './friendly-match-card.component.html',
  styleUrl: './friendly-match-card.component.css',
})
export class FriendlyMatchCardComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly row = input.required<MessageRow>();

  protected readonly avatars = inject(ChatPlayerAvatarService);
  protected readonly matchId = computed(() => this.row().message.friendlyMatchId ?? '');
  protected readonly match = computed(() => {
    const match = this.chats().friendly.getFriendlyMatch(this.matchId());
    return match && closedAfterStart(match, clock.now());
  });
  protected readonly loadState = computed(() => this.chats().friendly.getFriendlyMatchLoadState(this.matchId()));
  protected readonly time = computed(() => getMessageTimeLabel(this.row().message));
  protected readonly shown = computed(() => {
    const match = this.match();
    const { scene, friendly, view } = this.chats();
    const texts = scene.texts();
    if (!match) return undefined;
    const type = getFriendlyMatchTypeLabel(match, texts);
    return {
      match,
      type,
      icon: match.type === 'event' ? '🎟️' : '🎾',
      level: match.level.toUpperCase(),
      date: getFriendlyMatchDateLabel(match, view.today(), scene.language(), texts),
      status: getFriendlyMatchStatusLabel(match, texts),
      isCancelled: match.status === 'cancelled',
      cover: match.status === 'cancelled' ? undefined : safeAddress(match.imageUrl),
      coverLabel: texts.enlargeImage(type.toLocaleLowerCase(scene.language())),
      fill: `${match.participants.length}/${match.capacity}`,
      fillPercent: (match.participants.length * 100) / match.capacity,
      spots: Array.from({ length: match.capacity }, (_, index) => {
        const person = match.participants[index];
        if (!person) return { name: texts.spot(index + 1) };
        const { displayName: name, userId } = person;
        return { name, userId, initials: buildInitials(name), url: this.photoOf(person) };
      }),
      error: friendly.getFriendlyMatchActionError(match.id),
    };
  });

  private photoOf({ userId, displayName, avatarUrl }: { userId: string; displayName: string; avatarUrl?: string }) {
    return this.avatars.getAvatarUrl({ userId, displayName, explicitAvatarUrl: avatarUrl });
  }
}
