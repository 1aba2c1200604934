import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { unfinishedLeagueTexts } from '../shared/unfinished-league.texts';

/** Replaces the sections of a league that is still being stored, or whose storing was interrupted. */
@Component({
  selector: 'app-unfinished-league',
  template: `
    <section class="card state">
      <h2 class="card-title">{{ texts().title }}</h2>
      <p>{{ texts().cutOff }}</p>
      @if (mayComplete()) {
        <button type="button" class="button" (click)="completionWanted.emit()">{{ texts().complete }}</button>
      }
    </section>
  `,
})
export class UnfinishedLeagueComponent {
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => unfinishedLeagueTexts[this.language()]);
  readonly mayComplete = input.required<boolean>();
  readonly completionWanted = output();
}
