import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { listReadingTexts } from './list-reading.texts';
import { readingOf } from './pasted-lines.rules';

/** Says which columns and lines of a pasted list are left out, so that the user notices a missing column or player. */
@Component({
  selector: 'app-list-reading',
  template: `
    @for (sentence of sentences(); track $index) {
      <p>{{ sentence }}</p>
    }
  `,
  styles: `
    :host:not(:has(p)) {
      display: none;
    }

    p {
      overflow-wrap: anywhere;
    }
  `,
  host: { class: 'notice small', role: 'status' },
})
export class ListReadingComponent {
  readonly text = input.required<string>();
  private readonly language = inject(AppLanguageService).language;
  protected readonly sentences = computed((): readonly string[] => {
    const { read, ignored, noPlayers } = listReadingTexts[this.language()];
    const { columns, otherLines } = readingOf(this.text());
    const about = [
      [read, columns?.read ?? []],
      [ignored, columns?.ignored ?? []],
      [noPlayers, otherLines.map((line) => `“${line}”`)],
    ] as const;
    return about.flatMap(([sentence, items]) => (items.length > 0 ? sentence(items.join(', ')) : []));
  });
}
