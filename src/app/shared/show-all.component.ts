import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  ViewEncapsulation,
} from '@angular/core';

import type { AppLanguage } from '../core/language/app-language';
import { AppLanguageService } from '../core/language/app-language.service';

const rowsOnPhone = 5;

const showAll: Readonly<Record<AppLanguage, string>> = {
  'pt-PT': 'Ver todos',
  'en-GB': 'See all',
  'es-ES': 'Ver todos',
};

/**
 * Stands as the last child of a long list. On a phone it leaves five rows of it until somebody asks for all, so that what
 * follows stays within reach.
 */
@Component({
  selector: 'app-show-all, li[appShowAll]',
  host: { class: 'show-all', '[class.folded]': 'isFolded()' },
  template: `
    @if (isFolded()) {
      <button type="button" class="button link" (click)="unfold()">{{ label() }}</button>
    }
  `,
  // It is about its neighbours, which other components have drawn.
  encapsulation: ViewEncapsulation.None,
  styles: `
    /* However the list lays out its rows, this is none of them. */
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

      :has(> .show-all.folded) > :nth-child(n + 6):not(.show-all) {
        display: none;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ShowAllComponent {
  readonly count = input.required<number>();
  /** What the list shows: with another filter it begins folded again. */
  readonly of = input<unknown>();
  /** What the button says where "all" alone would be the wrong word. */
  readonly all = input<string>();

  private readonly languages = inject(AppLanguageService);
  private readonly element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly isOpen = linkedSignal({ source: this.of, computation: () => false });
  protected readonly isFolded = computed(() => this.count() > rowsOnPhone && !this.isOpen());
  protected readonly label = computed(() => `${this.all() ?? this.languages.resolve(showAll)} (${this.count()})`);

  protected unfold(): void {
    this.isOpen.set(true);
    // The button goes: who uses keys goes on with the first row that has come.
    const next = this.element.parentElement?.children[rowsOnPhone];
    setTimeout(() => next?.querySelector<HTMLElement>('a, button, input')?.focus({ preventScroll: true }));
  }
}
