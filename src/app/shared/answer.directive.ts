import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

import { keepInSight } from './in-sight';

/** What the page answers to a tap, seen wherever its place is: `<div [appAnswer]="error()">{{ error() }}</div>`. */
@Directive({ selector: '[appAnswer]' })
export class AnswerDirective {
  /** Each new answer is shown once. */
  readonly appAnswer = input.required<string | null | undefined>();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect((onCleanup) => {
      if (this.appAnswer()) onCleanup(keepInSight(nativeElement));
    });
  }
}
