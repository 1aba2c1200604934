import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { unclearNames } from './unclear-names.rules';
import { unclearNamesTexts } from './unclear-names.texts';

/** Asks what a list with "Gil, Beatriz" means. The answer changes the text of the list. */
@Component({
  selector: 'app-unclear-names',
  template: `
    @if (unclear(); as names) {
      <div class="notice warn" role="status">
        <p>{{ texts().question(names.first + ', ' + names.second, names.count) }}</p>
        <div>
          <button type="button" class="button quiet small" (click)="answered.emit(names.asSurnames)">
            {{ names.second }} {{ names.first }}
          </button>
          <button type="button" class="button quiet small" (click)="answered.emit(names.asNames)">
            {{ names.first }} {{ names.second }}
          </button>
          <button type="button" class="button quiet small" (click)="answered.emit(names.asNicknames)">
            {{ texts().nickname(names.first, names.second) }}
          </button>
        </div>
      </div>
    }
  `,
  styles: `
    :host:not(:has(p)) {
      display: none;
    }

    .notice,
    .notice div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2);
    }
  `,
})
export class UnclearNamesComponent {
  readonly text = input.required<string>();
  /** The text of the list, with clear names. */
  readonly answered = output<string>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => unclearNamesTexts[this.language()]);
  protected readonly unclear = computed(() => unclearNames(this.text()));
}
