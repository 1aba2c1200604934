import { Component, computed, input } from '@angular/core';

import { SlowLineComponent } from '../../shared/slow-line.component';

/** Placeholder rows for a list that is loading, with a label for screen readers. */
@Component({
  selector: 'app-list-loading',
  imports: [SlowLineComponent],
  template: `
    <p class="visually-hidden" role="status">{{ label() }}</p>
    @for (row of places(); track row) {
      <div aria-hidden="true">
        <span class="skeleton face"></span>
        <span class="lines">
          <span class="skeleton" [style.width.%]="36 + ((row * 17) % 24)"></span>
          <span class="skeleton" [style.width.%]="52 + ((row * 29) % 32)"></span>
        </span>
      </div>
    }
    <app-slow-line />
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
    }

    /* Placed at the top, because the last rows are off-screen on a phone. */
    app-slow-line {
      position: absolute;
      inset: 1px 0 auto;
      min-height: 70px;
    }

    app-slow-line:not(:empty) {
      background: var(--surface);
    }

    div {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 72px;
      border-top: 1px solid var(--line);
    }

    .face {
      flex: none;
      width: 36px;
      height: 36px;
      border-radius: 50%;
    }

    .lines {
      display: grid;
      flex: 1;
      gap: var(--space-2);
    }

    .lines > .skeleton {
      height: 12px;
      min-height: 0;
    }
  `,
})
export class ListLoadingComponent {
  readonly label = input.required<string>();
  readonly rows = input(8);
  protected readonly places = computed(() => Array.from({ length: this.rows() }, (_, place) => place));
}
