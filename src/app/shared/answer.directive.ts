import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

import { keepInSight } from './in-sight';

/**
 * Keeps the response to a tap visible, even if its element is off the screen:
 *
 * `<div [appAnswer]="error()">{{ error() }}</div>`
 */
@Directive({ selector: '[appAnswer]' })
export class AnswerDirective {
  /** Each new text is brought into view once. */
  readonly appAnswer = input.required<string | null | undefined>();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect((onCleanup) => {
      if (this.appAnswer()) onCleanup(keepInSight(nativeElement));
    });
  }
}
