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
  untracked,
  type OnDestroy,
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
import { keptFile } from '../../core/session/kept-files';
import { clock } from '../../core/tools/clock';
import { truncate } from '../../core/tools/truncate';
import { uniqueId } from '../../core/tools/unique-id';
import { channelInLanguage } from '../../domain/chat/channels/division-subtitle.rules';
import {
  FriendlyMatchService,
  type FriendlyMatchCreateInput,
} from '../../domain/friendly-matches/friendly-match.service';
import { EarlierInputComponent } from '../earlier-input.component';
import { keptForm } from '../kept-form';
import { LayerDirective } from '../layers/layer.directive';
import { ValueDirective } from '../value.directive';
import {
  enteredMatchName,
  eventImageTypes,
  futureInstant,
  isEventImage,
  keepOfferedChannels,
  mostChannels,
  nextFullHour,
  type LocalTime,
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

const newMatch = {
  capacity: 4 as FriendlyMatchCapacity,
  level: 'm1' as FriendlyMatchLevel,
  type: 'friendly' as FriendlyMatchType,
  description: '',
  /** The picture, see `keptFile`. */
  imageId: '',
  /** Undefined until the user chooses. */
  channelIds: undefined as readonly string[] | undefined,
  /** Stays the same when the same match is sent again, so that it is published only once. */
  requestId: '',
};

/** Only events have a description and a picture. */
const withoutEvent = { type: 'friendly', description: '', imageId: '' } as const;

/**
 * The form for a friendly match or, for admins, an event. The parent creates the match: `submitting` is true meanwhile,
 * and `externalError` says why it failed. The form is open as long as it exists.
 */
@Component({
  selector: 'app-friendly-match-create-modal',
  imports: [EarlierInputComponent, LayerDirective, ValueDirective],
  templateUrl: './friendly-match-create-modal.component.html',
  styleUrl: './friendly-match-create-modal.component.css',
})
export class FriendlyMatchCreateModalComponent implements OnInit, OnDestroy {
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
  protected readonly form = keptForm(
    () => ({ ...this.firstTime, ...newMatch }),
    () => enteredMatchName(this.leagueId()),
  );
  private readonly entered = computed(() => {
    const match = this.form.value();
    return this.isAdmin() ? match : { ...match, ...withoutEvent };
  });
  readonly date = computed(() => this.entered().date);
  readonly time = computed(() => this.entered().time);
  readonly capacity = computed(() => this.entered().capacity);
  readonly level = computed(() => this.entered().level);
  readonly matchType = computed(() => this.entered().type);
  readonly description = computed(() => this.entered().description);
  private readonly eventImage = keptFile(computed(() => this.entered().imageId));
  readonly eventImageFile = this.eventImage.file;
  readonly eventImagePreviewUrl = this.eventImage.url;
  readonly selectedChannelIds = linkedSignal({
    source: () => ({ offered: this.channels(), chosen: this.entered().channelIds }),
    computation: ({ offered, chosen }, before?: { source: { offered: unknown } }) =>
      chosen && offered === before?.source.offered ? chosen : keepOfferedChannels(offered, chosen ?? []),
  });
  readonly validationError = signal('');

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
    let wasEvent = false;
    effect(() => {
      const isEvent = this.matchType() === 'event';
      if (wasEvent && !isEvent) untracked(() => this.selectMatchType('friendly'));
      wasEvent = isEvent;
    });
  }

  ngOnInit(): void {
    const { requestId, date, time } = this.entered();
    const isStored = () =>
      this.injector
        .get(FriendlyMatchService)
        .matches()
        .some(({ id }) => id.includes(requestId));
    // Only the response to the last attempt was lost.
    if (requestId && isStored()) this.form.discard();
    else if (!futureInstant({ date, time }, clock.now().getTime())) this.change(this.firstTime);
  }

  ngOnDestroy(): void {
    const { description, imageId } = this.form.value();
    // The choices for a friendly match take seconds, so its form opens as new.
    if (!description && !imageId) this.form.discard();
  }

  private change(changes: Partial<LocalTime & typeof newMatch>): void {
    this.form.edit({ ...changes, requestId: uniqueId() });
    // Without other edits, the form is as new.
    if (Object.keys(this.form.edits()).length === 1) this.form.discard();
  }

  protected discard(): void {
    this.form.discard();
    this.validationError.set('');
  }

  protected cancel(): void {
    this.discard();
    this.cancelled.emit();
  }

  updateDate(date: string): void {
    this.change({ date });
    this.validationError.set('');
  }

  updateTime(time: string): void {
    this.change({ time });
    this.validationError.set('');
  }

  updateDescription(text: string): void {
    this.change({ description: truncate(text, longestDescription) });
  }

  selectCapacity(capacity: FriendlyMatchCapacity): void {
    this.change({ capacity });
  }

  selectLevel(level: FriendlyMatchLevel): void {
    this.change({ level });
  }

  selectMatchType(type: FriendlyMatchType): void {
    if (type === 'event' && !this.isAdmin()) return;
    this.change(type === 'event' ? { type } : withoutEvent);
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
    this.change({ imageId: this.eventImage.add(file) });
    this.validationError.set('');
  }

  removeEventImage(): void {
    this.change({ imageId: '' });
  }

  toggleChannel(channelId: string): void {
    const chosen = this.selectedChannelIds();
    const others = chosen.filter((id) => id !== channelId);
    const joins = others.length === chosen.length;
    if (joins && chosen.length >= mostChannels) {
      this.validationError.set(this.copy().channelLimitError);
      return;
    }
    this.change({ channelIds: joins ? [...chosen, channelId] : others });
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
    const { description, requestId } = this.entered();
    const eventImageFile = this.eventImageFile();
    this.submitted.emit({
      leagueId: this.leagueId(),
      channelIds,
      startsAt,
      capacity: this.capacity(),
      level: this.level(),
      type: this.matchType(),
      ...(requestId && { requestId }),
      ...(description.trim() && { description: description.trim() }),
      ...(eventImageFile && { eventImageFile }),
    });
  }
}
