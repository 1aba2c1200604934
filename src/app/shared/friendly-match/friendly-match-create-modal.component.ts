import { Component, computed, DOCUMENT, effect, inject, input, linkedSignal, output, signal } from '@angular/core';

import {
  friendlyMatchCapacities,
  friendlyMatchLevels,
  type FriendlyMatchCapacity,
  type FriendlyMatchLevel,
  type FriendlyMatchType,
} from '../../core/data/matches/friendly-match.record';
import { normalizeAppLanguage } from '../../core/language/app-language';
import { clock } from '../../core/tools/clock';
import { truncate } from '../../core/tools/truncate';
import { channelInLanguage } from '../../domain/chat/channels/division-subtitle.rules';
import type { FriendlyMatchCreateInput } from '../../domain/friendly-matches/friendly-match.service';
import { RefusalPipe } from '../../i18n/refusal.pipe';
import { LayerDirective } from '../layers/layer.directive';
import {
  eventImageTypes,
  futureInstant,
  isEventImage,
  keepOfferedChannels,
  mostChannels,
  nextFullHour,
} from './friendly-match-create-modal.rules';
import { friendlyMatchCreateTexts } from './friendly-match-create-modal.texts';

export interface FriendlyMatchChannelOption {
  readonly id: string;
  readonly title: string;
  readonly subtitle?: string;
}

/** This class of the `body` hides the notification bell while the form is open. */
const modalOpenBodyClass = 'friendly-match-modal-open';

const longestDescription = 500;

/**
 * The form for a friendly match or, for admins, an event. The parent creates the match: `submitting` is true meanwhile,
 * and `externalError` says why it failed. The form is open as long as it exists.
 */
@Component({
  selector: 'app-friendly-match-create-modal',
  imports: [LayerDirective, RefusalPipe],
  templateUrl: './friendly-match-create-modal.component.html',
  styleUrl: './friendly-match-create-modal.component.css',
})
export class FriendlyMatchCreateModalComponent {
  readonly leagueId = input('');
  readonly channels = input<readonly FriendlyMatchChannelOption[]>([]);
  /** Without the picker, the match is announced in the first channel. */
  readonly showChannelPicker = input(false);
  readonly isAdmin = input(false);
  readonly language = input('pt-PT');
  readonly submitting = input(false);
  readonly externalError = input<string | null>('');
  readonly cancelled = output();
  readonly submitted = output<FriendlyMatchCreateInput>();

  readonly capacityOptions = friendlyMatchCapacities;
  readonly levelOptions = friendlyMatchLevels;
  readonly matchTypeOptions: readonly FriendlyMatchType[] = ['friendly', 'event'];
  protected readonly imageTypes = eventImageTypes.join(',');
  protected readonly longestDescription = longestDescription;

  private readonly firstTime = nextFullHour(clock.now());
  readonly date = signal(this.firstTime.date);
  readonly time = signal(this.firstTime.time);
  readonly capacity = signal<FriendlyMatchCapacity>(4);
  readonly level = signal<FriendlyMatchLevel>('m1');
  readonly matchType = linkedSignal<boolean, FriendlyMatchType>({
    source: this.isAdmin,
    computation: (isAdmin, before) => (isAdmin && before?.value) || 'friendly',
  });
  /** Only events have a description and a picture, so a change of the type clears both. */
  readonly description = linkedSignal({ source: this.matchType, computation: () => '' });
  private readonly eventImage = linkedSignal<FriendlyMatchType, { file: File; url: string } | undefined>({
    source: this.matchType,
    computation: () => undefined,
  });
  readonly eventImageFile = computed(() => this.eventImage()?.file);
  readonly eventImagePreviewUrl = computed(() => this.eventImage()?.url ?? '');
  readonly selectedChannelIds = linkedSignal<readonly FriendlyMatchChannelOption[], readonly string[]>({
    source: this.channels,
    computation: (offered, before) => keepOfferedChannels(offered, before?.value ?? []),
  });
  readonly validationError = signal('');

  protected readonly named = computed(() =>
    this.channels().map((channel) => channelInLanguage(channel, normalizeAppLanguage(this.language()))),
  );
  protected readonly copy = computed(() => friendlyMatchCreateTexts(this.language()));

  constructor() {
    const { body } = inject(DOCUMENT);
    effect((onCleanup) => {
      body.classList.add(modalOpenBodyClass);
      onCleanup(() => body.classList.remove(modalOpenBodyClass));
    });
    effect((onCleanup) => {
      const url = this.eventImagePreviewUrl();
      if (url) onCleanup(() => URL.revokeObjectURL(url));
    });
  }

  updateDate(date: string): void {
    this.date.set(date);
    this.validationError.set('');
  }

  updateTime(time: string): void {
    this.time.set(time);
    this.validationError.set('');
  }

  updateDescription(text: string): void {
    this.description.set(truncate(text, longestDescription));
  }

  selectCapacity(capacity: FriendlyMatchCapacity): void {
    this.capacity.set(capacity);
  }

  selectLevel(level: FriendlyMatchLevel): void {
    this.level.set(level);
  }

  selectMatchType(type: FriendlyMatchType): void {
    if (type === 'event' && !this.isAdmin()) return;
    this.matchType.set(type);
    this.validationError.set('');
  }

  selectEventImage(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // Lets the user choose the same file again.
    chooser.value = '';
    if (!file) return;
    if (!isEventImage(file)) {
      this.validationError.set(this.copy().imageError);
      return;
    }
    this.eventImage.set({ file, url: URL.createObjectURL(file) });
    this.validationError.set('');
  }

  removeEventImage(): void {
    this.eventImage.set(undefined);
  }

  toggleChannel(channelId: string): void {
    const chosen = this.selectedChannelIds();
    const others = chosen.filter((id) => id !== channelId);
    const joins = others.length === chosen.length;
    if (joins && chosen.length >= mostChannels) {
      this.validationError.set(this.copy().channelLimitError);
      return;
    }
    this.selectedChannelIds.set(joins ? [...chosen, channelId] : others);
    this.validationError.set('');
  }

  submit(): void {
    const channelIds = this.showChannelPicker()
      ? this.selectedChannelIds()
      : this.channels()
          .slice(0, 1)
          .map(({ id }) => id)
          .filter(Boolean);
    if (channelIds.length === 0) {
      this.validationError.set(this.copy().channelError);
      return;
    }
    const startsAt = futureInstant({ date: this.date(), time: this.time() }, clock.now().getTime());
    if (!startsAt) {
      this.validationError.set(this.copy().futureError);
      return;
    }
    this.validationError.set('');
    const description = this.description().trim();
    const eventImageFile = this.eventImageFile();
    this.submitted.emit({
      leagueId: this.leagueId(),
      channelIds,
      startsAt,
      capacity: this.capacity(),
      level: this.level(),
      type: this.matchType(),
      ...(description && { description }),
      ...(eventImageFile && { eventImageFile }),
    });
  }
}
