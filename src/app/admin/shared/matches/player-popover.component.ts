/*
 * Shows a player's details in the top layer of the browser, next to a given element. The position
 * comes from the rectangle of that element and is bound to the host, which is itself the popover.
 * It opens once after its first rendering and has no method to close it: the parent closes it by
 * removing the component.
 */
import { afterNextRender, Component, computed, ElementRef, inject, input } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import type { MatchAvatarItem } from './match-avatars.rules';
import { matchLabelTexts } from './match-labels.texts';

/**
 * Must match the width in the styles, as the position is computed without measuring the popover.
 */
const width = 232;
/**
 * Distance in px to the element and to the left and right edges of the window.
 */
const margin = 8;

/** Details of a player, shown beside their name and above all other content. */
@Component({
  selector: 'app-player-popover',
  host: {
    popover: 'manual',
    '[style.left.px]': 'place().left',
    '[style.top.px]': 'place().top',
    '[class.above]': 'place().above',
  },
  template: `
    <span class="bubble" aria-hidden="true" [style.background]="player().avatarBackground">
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
  `,
  styles: `
    :host {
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

    :host(:popover-open) {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      gap: var(--space-3);
      align-items: center;
    }

    :host(.above) {
      transform: translateY(-100%);
    }

    .bubble {
      display: grid;
      place-items: center;
      width: 48px;
      height: 48px;
      border-radius: 50%;
      color: #fff;
      font-weight: var(--weight-card);
      text-shadow: 0 0 3px rgb(11 27 51 / 55%);
    }

    p {
      display: grid;
      overflow-wrap: anywhere;
    }

    strong {
      font-weight: var(--weight-card);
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
})
export class PlayerPopoverComponent {
  readonly player = input.required<MatchAvatarItem>();
  /** The element beside which this opens. */
  readonly beside = input.required<Element>();
  /**
   * Required, so a parent whose own language is optional has to supply a fallback.
   */
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => matchLabelTexts[this.language()]);
  /**
   * Measured on first use and kept until `beside` changes. Scrolling or resizing doesn't update
   * it, as neither is a signal.
   */
  protected readonly place = computed(() => {
    const { left, top, bottom } = this.beside().getBoundingClientRect();
    // Goes above an element whose lower edge is in the lower half of the window, where there is
    // more room on top.
    const above = bottom > innerHeight / 2;
    // Keeps the right edge inside the window: at a width of 400, `left` is at most 400 - 232 - 8 =
    // 160.
    const furthest = innerWidth - width - margin;
    // The left margin has priority if the window is too narrow for both. Above, `top` is the lower
    // edge of the popover, because the styles move it up by its full height: an element at 500
    // gives 492.
    return { left: Math.max(margin, Math.min(left, furthest)), top: above ? top - margin : bottom + margin, above };
  });

  constructor() {
    const { nativeElement: popover } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Waits for the rendering, since an element outside the document can't be shown as a popover.
    // `?.` skips the call where the platform doesn't have `showPopover`.
    afterNextRender(() => popover.showPopover?.());
  }
}
