import { afterNextRender, Directive, effect, ElementRef, inject, Injector, input } from '@angular/core';

/** Scrolls to the row that the user came for, and highlights it. */
@Directive({ selector: '[appWantedRow]', host: { '[class.wanted]': 'appWantedRow()' } })
export class WantedRowDirective {
  readonly appWantedRow = input.required<boolean>();

  constructor() {
    const { nativeElement: row } = inject<ElementRef<Element>>(ElementRef);
    const injector = inject(Injector);
    effect(() => {
      if (this.appWantedRow()) afterNextRender(() => row.scrollIntoView({ block: 'center' }), { injector });
    });
  }
}
