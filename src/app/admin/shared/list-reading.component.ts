import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { truncate } from '../../core/tools/truncate';
import { listReadingTexts } from './list-reading.texts';
import { readPasted } from './pasted-lines.rules';
import { unclearNames } from './unclear-names.rules';

/** Names what is left out of a pasted list, and asks what "Gil, Beatriz" means. The answer changes the text of the list. */
@Component({
  selector: 'app-list-reading',
  template: `
    @if (unclear(); as names) {
      <div class="notice warn" role="status">
        <p>{{ texts().question(shortened(names.names.join(', ')), names.count) }}</p>
        @for (answer of answers(); track $index) {
          <button type="button" class="button quiet small" (click)="answered.emit(answer.list)">
            {{ answer.label }}
          </button>
        }
      </div>
    }
    @if (ignored()) {
      <p class="notice small" role="status">{{ texts().ignored(ignored()) }}</p>
    }
  `,
  styles: `
    :host {
      display: contents;
      overflow-wrap: anywhere;
    }

    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2);
    }

    div > p {
      flex-basis: 100%;
    }
  `,
})
export class ListReadingComponent {
  readonly text = input.required<string>();
  /** Whether a line can have several players. */
  readonly hasSeveral = input(false);
  /** The text of the list, with clear names. */
  readonly answered = output<string>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => listReadingTexts[this.language()]);
  protected readonly unclear = computed(() => unclearNames(this.text()));
  protected readonly answers = computed(() => {
    const unclear = this.unclear();
    if (!unclear) return [];
    const { names, asPlayers, asFirst, asSurnames, asNames, asNicknames } = unclear;
    const [first = '', second = ''] = names;
    return [
      { label: this.texts().players(names.length), list: asPlayers },
      { label: this.texts().only(first), list: asFirst },
      { label: `${second} ${first}`, list: asSurnames },
      { label: `${first} ${second}`, list: asNames },
      { label: this.texts().nickname(first, second), list: asNicknames },
    ];
  });
  protected readonly shortened = (names: string): string => truncate(names, 80);
  protected readonly ignored = computed(() => readPasted(this.text(), this.hasSeveral()).ignored.join(' · '));
}
