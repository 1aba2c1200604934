import { Component, computed, ElementRef, inject, input, linkedSignal, ViewEncapsulation } from '@angular/core';

import type { InLanguages } from '../core/language/app-language';
import { AppLanguageService } from '../core/language/app-language.service';
import { isShown } from './focus/place';

const rowsOnPhone = 5;

const showAll: InLanguages<string> = {
  'pt-PT': 'Ver todos',
  'en-GB': 'See all',
  'es-ES': 'Ver todos',
};

/**
 * A button that shows all rows of a long list. It must be the last child of the list. On a phone, the list shows only
 * five rows before that, which keeps the content below it within reach.
 */
@Component({
  selector: 'app-show-all, li[appShowAll]',
  host: { class: 'show-all', '[class.folded]': 'isFolded()' },
  template: `
    @if (isFolded()) {
      <button type="button" class="button link" (click)="unfold()">{{ label() }}</button>
    }
  `,
  // Its styles apply to its siblings, which belong to other components.
  encapsulation: ViewEncapsulation.None,
  styles: `
    /* Hides this element in any layout of the list. */
    .show-all {
      display: none !important;
    }

    @media (width <= 760px) {
      .show-all.folded {
        display: flex !important;
        grid-column: 1 / -1;
        padding: var(--space-1) 0;
        border-top: 1px solid var(--line);
      }

      .show-all > button {
        margin: 0 auto;
      }

      :has(> .show-all.folded) > :nth-child(n + 6 of :not(.task-done)):not(.show-all) {
        display: none;
      }
    }
  `,
})
export class ShowAllComponent {
  readonly count = input.required<number>();
  /** What the list shows, such as a filter: a change shortens the list again. */
  readonly of = input<unknown>();
  /** The label of the button, if "all" would be wrong. */
  readonly all = input<string>();

  private readonly languages = inject(AppLanguageService);
  private readonly element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly isOpen = linkedSignal({ source: this.of, computation: () => false });
  protected readonly isFolded = computed(() => this.count() > rowsOnPhone && !this.isOpen());
  protected readonly label = computed(() => `${this.all() ?? this.languages.resolve(showAll)} (${this.count()})`);

  protected unfold(): void {
    const rows = [...(this.element.parentElement?.children ?? [])];
    const next = rows.find((row) => !isShown(row));
    this.isOpen.set(true);
    // The button disappears, so move the focus to the first new row.
    setTimeout(() => next?.querySelector<HTMLElement>('a, button, input')?.focus({ preventScroll: true }));
  }
}
