import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** How the last operation of the page ended. */
@Component({
  selector: 'app-feedback-lines',
  template: `
    @if (message(); as text) {
      <p class="notice good" role="status">{{ text }}</p>
    }
    @if (error(); as text) {
      <p class="notice bad" role="alert">{{ text }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
    }

    :host:empty {
      display: none;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeedbackLinesComponent {
  readonly message = input<string | null>(null);
  readonly error = input<string | null>(null);
}
