import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import type { LeagueSetupState } from '../../core/selection/league-setup';
import { unfinishedLeagueTexts } from '../../shared/unfinished-league.texts';

/** Replaces the sections of a league that is still being stored, or whose storing was interrupted. */
@Component({
  selector: 'app-unfinished-league',
  template: `
    <section class="card state">
      <h2 class="card-title">{{ texts().title }}</h2>
      <p>{{ state() === 'storing' ? texts().storing : texts().cutOff }}</p>
      @if (mayComplete() && state() !== 'storing') {
        <button type="button" class="button" (click)="completionWanted.emit()">{{ texts().complete }}</button>
      }
    </section>
  `,
})
export class UnfinishedLeagueComponent {
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => unfinishedLeagueTexts[this.language()]);
  readonly state = input.required<LeagueSetupState>();
  readonly mayComplete = input.required<boolean>();
  readonly completionWanted = output();
}
