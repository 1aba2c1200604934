import { Component, computed, input } from '@angular/core';

import { slowLineText } from '../../shared/slow-line.component';

/** A placeholder that reserves the space of loading content and names it. */
@Component({
  selector: 'app-loading-place',
  host: { class: 'skeleton', role: 'status', '[style.min-height.px]': 'height()' },
  template: `
    <span class="spinner" aria-hidden="true"></span>
    <span>
      @for (line of shown(); track $index) {
        <span class="line" [class.title]="$first">{{ line }}</span>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-3);
      box-sizing: border-box;
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
    }

    /* The spinner is enough: fading text can't be read in the sun. */
    :host(.skeleton) {
      animation: none;
    }

    .line {
      display: block;
      color: var(--ink-soft);
      font-size: var(--text-small);
    }

    .title {
      color: var(--ink);
      font-weight: var(--weight-strong);
    }
  `,
})
export class LoadingPlaceComponent {
  readonly lines = input.required<readonly string[]>();
  readonly height = input.required<number>();

  private readonly slow = slowLineText();
  protected readonly shown = computed(() => (this.slow() ? [this.lines()[0], this.slow()] : this.lines()));
}
