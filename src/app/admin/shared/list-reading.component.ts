import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { listReadingTexts } from './list-reading.texts';
import { readingOf } from './pasted-lines.rules';

/** The preview has all pairs, so a few examples are enough. */
const mostPairs = 3;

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
    const { read, ignored, level, pairs, noPlayers } = listReadingTexts[this.language()];
    const { columns, pairs: pairsRead, otherLines } = readingOf(this.text());
    const about = [
      [read, columns?.read ?? []],
      [ignored, columns?.ignored ?? []],
      [level, columns?.level ? [columns.level] : []],
      [pairs, pairsRead.length > mostPairs ? [...pairsRead.slice(0, mostPairs), '…'] : pairsRead],
      [noPlayers, otherLines.map((line) => `“${line}”`)],
    ] as const;
    return about.flatMap(([sentence, items]) => (items.length > 0 ? sentence(items.join(', ')) : []));
  });
}
