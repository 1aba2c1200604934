import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import {
  divisionsAfterSeason,
  evenMovement,
  unevenDivisions,
  type MovementSettings,
} from '../../domain/season-changes/even-divisions.rules';
import type { LeagueSize } from '../../domain/season-changes/league-size.rules';
import { unevenSeason, unevenTexts } from './uneven-divisions.texts';

/** Warns if these numbers of promotions and relegations leave a division with too many players. */
@Component({
  selector: 'app-movement-notice',
  template: `
    @if (uneven(); as sentence) {
      <p class="notice warn small" role="status">{{ sentence }} {{ texts().equalNumbers(even()) }}</p>
    }
  `,
  styles: `
    :host:not(:has(p)) {
      display: none;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MovementNoticeComponent {
  readonly settings = input.required<LeagueSize & MovementSettings>();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => unevenTexts[this.language()]);
  protected readonly uneven = computed(() => {
    const divisions = divisionsAfterSeason(this.settings(), this.settings(), this.texts().name);
    return unevenSeason(unevenDivisions(divisions), this.language());
  });
  protected readonly even = computed(() => evenMovement(this.settings(), this.settings()));
}
