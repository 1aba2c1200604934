import {
  Component,
  computed,
  DOCUMENT,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  type OnInit,
} from '@angular/core';

import {
  friendlyMatchCapacities,
  friendlyMatchLevels,
  type FriendlyMatchCapacity,
  type FriendlyMatchLevel,
  type FriendlyMatchType,
} from '../../core/data/matches/friendly-match.record';
import { normalizeAppLanguage } from '../../core/language/app-language';
import { fitsForm, keptInput } from '../../core/session/kept-input';
import { clock } from '../../core/tools/clock';
import { truncate } from '../../core/tools/truncate';
import { uniqueId } from '../../core/tools/unique-id';
import { channelInLanguage } from '../../domain/chat/channels/division-subtitle.rules';
import {
  FriendlyMatchService,
  type FriendlyMatchCreateInput,
} from '../../domain/friendly-matches/friendly-match.service';
import { RefusalPipe } from '../../i18n/refusal.pipe';
import { EarlierInputComponent } from '../earlier-input.component';
import { LayerDirective } from '../layers/layer.directive';
import {
  enteredMatchName,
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

const newContent = {
  date: '',
  time: '',
  capacity: 4 as FriendlyMatchCapacity,
  level: 'm1' as FriendlyMatchLevel,
  type: 'friendly' as FriendlyMatchType,
  description: '',
  channelIds: [] as readonly string[],
  requestId: '',
};
type Content = typeof newContent;

/**
 * The form for a friendly match or, for admins, an event. The parent creates the match: `submitting` is true meanwhile,
 * and `externalError` says why it failed. The form is open as long as it exists.
 */
@Component({
  selector: 'app-friendly-match-create-modal',
  imports: [EarlierInputComponent, LayerDirective, RefusalPipe],
  templateUrl: './friendly-match-create-modal.component.html',
  styleUrl: './friendly-match-create-modal.component.css',
})
export class FriendlyMatchCreateModalComponent implements OnInit {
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
  readonly capacity = signal(newContent.capacity);
  readonly level = signal(newContent.level);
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

  /** Stays the same when the same match is sent again, so that it is published only once. */
  private requestId = uniqueId();
  private readonly kept = keptInput<Content>(
    () => enteredMatchName(this.leagueId()),
    (content) => fitsForm(content, newContent),
  );
  /** Whether the form has opened with content from an earlier time. */
  protected readonly isEarlier = signal(false);
  private readonly injector = inject(Injector);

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

  ngOnInit(): void {
    const earlier = this.kept()();
    if (!earlier) return;
    const matches = this.injector.get(FriendlyMatchService).matches();
    // Only the response to the last attempt was lost.
    if (matches.some(({ id }) => id.includes(earlier.requestId))) return this.kept().set(undefined);
    this.show(earlier);
    this.isEarlier.set(true);
  }

  private show({ date, time, capacity, level, type, description, channelIds, requestId }: Content): void {
    const start = futureInstant({ date, time }, clock.now().getTime()) ? { date, time } : this.firstTime;
    this.date.set(start.date);
    this.time.set(start.time);
    this.capacity.set(capacity);
    this.level.set(level);
    this.matchType.set(this.isAdmin() ? type : 'friendly');
    this.description.set(description);
    this.selectedChannelIds.set(keepOfferedChannels(this.channels(), channelIds));
    this.requestId = requestId;
  }

  private keep(): void {
    this.requestId = uniqueId();
    this.kept().set({
      date: this.date(),
      time: this.time(),
      capacity: this.capacity(),
      level: this.level(),
      type: this.matchType(),
      description: this.description(),
      channelIds: this.selectedChannelIds(),
      requestId: this.requestId,
    });
  }

  protected discard(): void {
    this.kept().set(undefined);
    this.isEarlier.set(false);
    this.show({ ...newContent, requestId: uniqueId() });
    this.eventImage.set(undefined);
    this.validationError.set('');
  }

  protected cancel(): void {
    this.discard();
    this.cancelled.emit();
  }

  updateDate(date: string): void {
    this.date.set(date);
    this.keep();
    this.validationError.set('');
  }

  updateTime(time: string): void {
    this.time.set(time);
    this.keep();
    this.validationError.set('');
  }

  updateDescription(text: string): void {
    this.description.set(truncate(text, longestDescription));
    this.keep();
  }

  selectCapacity(capacity: FriendlyMatchCapacity): void {
    this.capacity.set(capacity);
    this.keep();
  }

  selectLevel(level: FriendlyMatchLevel): void {
    this.level.set(level);
    this.keep();
  }

  selectMatchType(type: FriendlyMatchType): void {
    if (type === 'event' && !this.isAdmin()) return;
    this.matchType.set(type);
    this.keep();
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
    this.keep();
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
      requestId: this.requestId,
      ...(description && { description }),
      ...(eventImageFile && { eventImageFile }),
    });
  }
}
