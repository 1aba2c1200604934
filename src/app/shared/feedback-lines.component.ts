import { afterRenderEffect, Component, ElementRef, inject, input } from '@angular/core';

import { keepInSight } from './in-sight';

/** The success or error message of the last operation. Floats if it would be off the screen. */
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

    /* Without a message, the template leaves only comment nodes. */
    :host(:empty) {
      display: none;
    }
  `,
})
export class FeedbackLinesComponent {
  readonly message = input<string | null>(null);
  readonly error = input<string | null>(null);

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect((onCleanup) => {
      if (this.message() ?? this.error()) onCleanup(keepInSight(nativeElement));
    });
  }
}
