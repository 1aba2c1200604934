/*
 * Shows a player as a bubble with a name and, after a second of hovering or focus, a card with
 * details. Host events call `hold` and `release`, which record what keeps the card open. When the
 * timer ends, `open` measures the host and sets `place`. This makes the template create the card,
 * and an effect after rendering shows it as a popover. Clearing `place` removes the card again.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import type { MatchAvatarItem } from './match-avatars.rules';
import { matchLabelTexts } from './match-labels.texts';

/**
 * Waiting time in milliseconds before the card opens.
 */
const restsForMs = 1000;
/**
 * Must match the width of `[popover]` in the styles: the position is computed before the card
 * exists and can be measured.
 */
const cardWidth = 232;
/**
 * Distance in px from the card to the name and to the left and right edges of the window.
 */
const margin = 8;

/** A player in a list of matches. With a language it also has a card, which opens when somebody stays on it. */
@Component({
  selector: 'app-player-pill',
  host: {
    '[class.own]': 'player().isCurrentUser',
    '[attr.tabindex]': 'language() ? 0 : null',
    '[attr.role]': 'language() ? "group" : null',
    '[attr.aria-label]': 'language() ? player().label : null',
    '(pointerenter)': 'hold("pointer")',
    '(pointerleave)': 'release("pointer")',
    '(focus)': 'hold("focus")',
    '(blur)': 'release("focus")',
  },
  template: `
    <span class="bubble" aria-hidden="true" [title]="player().label" [style.background]="player().avatarBackground">
      {{ player().initials }}
    </span>
    <span class="one-line">{{ player().shortName }}</span>
    @if (place(); as at) {
      <div #card popover="manual" [style.left.px]="at.left" [style.top.px]="at.top" [class.above]="at.above">
        <span class="bubble large" aria-hidden="true" [style.background]="player().avatarBackground">
          {{ player().initials }}
        </span>
        <p>
          <strong>{{ player().label }}</strong>
          @if (player().nickname; as nickname) {
            <span class="soft small">{{ nickname }}</span>
          }
        </p>
        <dl>
          <dt>{{ texts().division }}</dt>
          <dd>{{ player().divisionName || '—' }}</dd>
          <dt>{{ texts().ranking }}</dt>
          <dd class="numbers">{{ player().rankingLabel || '—' }}</dd>
        </dl>
      </div>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      min-width: 0;
      max-width: 100%;
      border-radius: var(--corner-round);
      font-weight: var(--weight-strong);
    }

    :host(.own) {
      color: var(--primary-deep);
    }

    .bubble {
      display: grid;
      place-items: center;
      flex: none;
      width: 30px;
      height: 30px;
      border-radius: 50%;
      color: #fff;
      font-size: 11px;
      font-weight: var(--weight-card);
      text-shadow: 0 0 3px rgb(11 27 51 / 55%);
    }

    :host(.own) .bubble {
      box-shadow:
        0 0 0 2px var(--surface),
        0 0 0 4px var(--primary-fill);
    }

    .large {
      width: 48px;
      height: 48px;
      font-size: 16px;
    }

    [popover] {
      position: fixed;
      inset: auto;
      box-sizing: border-box;
      width: 232px;
      margin: 0;
      padding: var(--space-4);
      border: 0;
      border-radius: var(--corner-control);
      background: var(--surface);
      color: var(--ink);
      box-shadow: var(--shadow-layer);
      font-weight: var(--weight-body);
      pointer-events: none;
    }

    [popover]:popover-open {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: var(--space-3);
      align-items: center;
    }

    .above {
      transform: translateY(-100%);
    }

    p {
      display: grid;
      overflow-wrap: anywhere;
    }

    dl {
      display: grid;
      grid-column: 1 / -1;
      grid-template-columns: auto minmax(0, 1fr);
      gap: 2px var(--space-3);
      font-size: var(--text-small);
    }

    dt {
      color: var(--ink-soft);
    }

    dd {
      font-weight: var(--weight-strong);
      text-align: right;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlayerPillComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly card = viewChild<ElementRef<HTMLElement>>('card');
  /**
   * Pointer and focus count separately: the card stays open until both are gone.
   */
  private readonly holders = new Set<'pointer' | 'focus'>();
  private waiting: ReturnType<typeof setTimeout> | undefined;

  readonly player = input.required<MatchAvatarItem>();
  /** Of the player card; without it there is none. */
  readonly language = input<AppLanguage>();

  /**
   * The fallback just keeps the index valid: the texts appear in the card, which doesn't open
   * without a language.
   */
  protected readonly texts = computed(() => matchLabelTexts[this.language() ?? 'pt-PT']);
  /**
   * Both the position of the card and the switch for it: undefined means closed.
   */
  protected readonly place = signal<{ left: number; top: number; above: boolean } | undefined>(undefined);

  constructor() {
    // Stops a timer that is still running when the row disappears, so that `open` doesn't measure
    // a removed element.
    inject(DestroyRef).onDestroy(() => clearTimeout(this.waiting));
    // A popover can be shown only once it is in the document, hence after rendering. Reading
    // `card` makes the effect run again when a new card appears.
    afterRenderEffect(() => this.card()?.nativeElement.showPopover());
  }

  protected hold(by: 'pointer' | 'focus'): void {
    if (!this.language()) return;
    this.holders.add(by);
    // Just the first holder starts the timer. If focus joins the pointer after 600 ms, the card
    // still opens 1000 ms after the pointer came.
    if (this.holders.size === 1) this.waiting = setTimeout(() => this.open(), restsForMs);
  }

  protected release(by: 'pointer' | 'focus'): void {
    this.holders.delete(by);
    // Leaving with the pointer doesn't close the card of a focused player.
    if (this.holders.size > 0) return;
    // Harmless if the timer has already fired or never started; otherwise it keeps the card from
    // opening.
    clearTimeout(this.waiting);
    this.place.set(undefined);
  }

  private open(): void {
    // Relative to the window, like the fixed position of the card, so no scroll offset is needed.
    const { left, top, bottom } = this.host.getBoundingClientRect();
    // Opens towards the larger part of the window. At a height of 800, a name from 500 to 530 gets
    // its card above, as 530 > 400.
    const above = bottom > innerHeight / 2;
    // The largest `left` at which the card fits: 1000 - 232 - 8 = 760.
    const furthest = innerWidth - cardWidth - margin;
    // `max` is applied last, so the left margin wins in a narrow window: at a width of 200,
    // `furthest` is -40 and `left` becomes 8. For a card above, `top` is its lower edge, since the
    // class `above` shifts it up by its own height.
    this.place.set({
      left: Math.max(margin, Math.min(left, furthest)),
      top: above ? top - margin : bottom + margin,
      above,
    });
  }
}
