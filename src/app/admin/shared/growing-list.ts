import {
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

/** Enough rows to fill a phone's screen. More follow when the user scrolls. */
const firstRows = 12;
const moreRows = 24;

/** A long list that renders more rows on scrolling, and restarts when `start` changes. Tall rows need smaller steps. */
export function growingList<T>(items: Signal<readonly T[]>, start: () => unknown, first = firstRows, more = moreRows) {
  const limit = linkedSignal({ source: start, computation: () => first });
  const shown = computed(() => items().slice(0, limit()));
  return {
    shown,
    /** The number of all rows, rendered or not. */
    count: computed(() => items().length),
    start,
    /** Undefined when all rows are rendered. */
    end: computed(() => (items().length > limit() ? limit() : undefined)),
    grow: (): void => limit.update((count) => count + more),
  };
}

/** Marks the end of the rendered rows, and emits when the user scrolls near it. */
@Component({
  selector: 'app-list-end',
  template: '',
  styles: `
    :host {
      display: block;
      height: 1px;
    }
  `,
})
export class ListEndComponent {
  /** The number of rendered rows. Each change restarts the observer. */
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
