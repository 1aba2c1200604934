import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  type Signal,
} from '@angular/core';

/** As many rows as a phone shows, drawn within one frame; the others follow when somebody gets there. */
const firstRows = 12;
const moreRows = 24;

/**
 * A long list as far as it is drawn. It begins again whenever `start` changes, as with a new search. Tall rows come in
 * smaller pieces.
 */
export function growingList<T>(items: Signal<readonly T[]>, start: () => unknown, first = firstRows, more = moreRows) {
  const limit = linkedSignal({ source: start, computation: () => first });
  const shown = computed(() => items().slice(0, limit()));
  return {
    shown,
    /** Of all rows, drawn or not. */
    count: computed(() => items().length),
    start,
    /** Undefined when all is shown. */
    end: computed(() => (items().length > limit() ? limit() : undefined)),
    grow: (): void => limit.update((count) => count + more),
  };
}

/** Stands below the last row that is drawn, and tells when it comes into sight. */
@Component({
  selector: 'app-list-end',
  template: '',
  styles: `
    :host {
      display: block;
      height: 1px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ListEndComponent {
  /** Where the list ends now: with every piece that was added, it is looked for anew. */
  readonly at = input.required<number>();
  readonly reached = output();

  constructor() {
    const { nativeElement: end } = inject<ElementRef<Element>>(ElementRef);
    effect((onCleanup) => {
      this.at();
      const observer = new IntersectionObserver(
        (entries) => {
          if (entries.some(({ isIntersecting }) => isIntersecting)) this.reached.emit();
        },
        { rootMargin: '600px' },
      );
      observer.observe(end);
      onCleanup(() => observer.disconnect());
    });
  }
}
