import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import {
  divisionsAfterSeason,
  evenMovement,
  type FilledDivision,
} from '../../domain/season-changes/even-divisions.rules';
import type { LeagueSize } from '../../domain/season-changes/league-size.rules';
import type { MovementSettings } from '../../domain/standings/movements.rules';
import { unevenNextSeason, unevenSeason, unevenTexts } from './uneven-divisions.texts';

/** Warns if these rules leave a division with too many players, or without any. */
@Component({
  selector: 'app-movement-notice',
  template: `
    @if (unevenNext(); as sentence) {
      <p class="notice warn small" role="status">{{ sentence }}</p>
    }
    @if (uneven(); as sentence) {
      <p class="notice warn small" role="status">{{ sentence }} {{ texts().equalNumbers(even()) }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
    }

    :host:not(:has(p)) {
      display: none;
    }
  `,
})
export class MovementNoticeComponent {
  readonly settings = input.required<LeagueSize & MovementSettings>();
  /** The divisions of the next season, if the rules apply from then on. */
  readonly next = input<readonly FilledDivision[]>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => unevenTexts[this.language()]);
  protected readonly uneven = computed(() => {
    const divisions = divisionsAfterSeason(this.settings(), this.settings(), this.texts().name);
    return unevenSeason(divisions, this.language(), this.next() ? 'afterNext' : 'next');
  });
  protected readonly unevenNext = computed(() => unevenNextSeason(this.next() ?? [], this.language()));
  protected readonly even = computed(() => evenMovement(this.settings(), this.settings()));
}
