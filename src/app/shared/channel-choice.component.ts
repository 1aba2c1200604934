import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { channelInLanguage } from '../domain/chat/channels/division-subtitle.rules';

interface ChannelOption {
  readonly id: string;
  readonly title: string;
  readonly subtitle: string;
}

/** Selects the channels in which to publish something. */
@Component({
  selector: 'app-channel-choice',
  template: `
    <ul [attr.aria-busy]="(!channels() && !failure()) || null">
      @for (channel of named() ?? []; track channel.id) {
        @let isChosen = chosen().has(channel.id);
        <li>
          <button
            type="button"
            role="checkbox"
            [attr.aria-checked]="isChosen"
            [disabled]="disabled()"
            (click)="toggled.emit(channel.id)"
          >
            <span class="box" aria-hidden="true">{{ isChosen ? '✓' : '' }}</span>
            <span class="name">
              <strong>{{ channel.title }}</strong>
              <span class="soft small">{{ channel.subtitle }}</span>
            </span>
          </button>
        </li>
      } @empty {
        @if (channels()) {
          <li class="notice">{{ none() }}</li>
        } @else if (failure(); as reason) {
          <li class="notice bad" role="alert">{{ reason }}</li>
        } @else {
          <li class="skeleton"></li>
          <li class="skeleton"></li>
        }
      }
    </ul>
  `,
  styles: `
    ul {
      display: grid;
      gap: var(--space-2);
    }

    .skeleton {
      height: 56px;
      border-radius: var(--corner-control);
    }

    button {
      display: flex;
      gap: var(--space-3);
      align-items: center;
      width: 100%;
      min-height: 56px;
      padding: var(--space-2) var(--space-3);
      border: 1px solid var(--line);
      border-radius: var(--corner-control);
      background: var(--surface);
      text-align: left;
    }

    [aria-checked='true'] {
      border-color: var(--primary-line);
      background: var(--primary-wash);
    }

    .box {
      display: grid;
      place-items: center;
      flex: none;
      box-sizing: border-box;
      width: 24px;
      height: 24px;
      border: 2px solid var(--ink-faint);
      border-radius: 7px;
      color: var(--on-primary);
      font-size: 15px;
      font-weight: var(--weight-title);
    }

    [aria-checked='true'] .box {
      border-color: var(--primary-line);
      background: var(--primary-fill);
    }

    .name {
      display: grid;
      min-width: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class ChannelChoiceComponent {
  readonly channels = input.required<readonly ChannelOption[] | undefined>();
  /** The text to show if there are no channels. */
  readonly none = input('');
  /** The error, if the channels could not be read. */
  readonly failure = input<string | null>(null);
  readonly chosen = input.required<ReadonlySet<string>>();
  readonly disabled = input(false);
  readonly toggled = output<string>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly named = computed(() =>
    this.channels()?.map((channel) => channelInLanguage(channel, this.language())),
  );
}
