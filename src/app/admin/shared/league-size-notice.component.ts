import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import type { LeagueSize, SizeAdvice } from '../../domain/season-changes/league-size.rules';
import { leagueSizeTexts, sizeSentences } from './league-size.texts';

/** Names the nearest ways to a league that can begin, with the buttons that lead there. */
@Component({
  selector: 'app-league-size-notice',
  template: `
    <p>{{ sentences() }}</p>
    <div class="ways">
      @for (way of ways(); track way.label) {
        <button type="button" class="button quiet small" (click)="sizeWanted.emit(way.size)">{{ way.label }}</button>
      }
      @if (advice().missing > 0 && mayAddPlayers()) {
        <button type="button" class="button quiet small" (click)="playersWanted.emit()">
          {{ texts().addPlayers }}
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-2);
    }

    .ways {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    .ways:empty {
      display: none;
    }
  `,
  host: { class: 'notice' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeagueSizeNoticeComponent {
  readonly advice = input.required<SizeAdvice>();
  /** Whether the size can be taken over here; otherwise one button leads to where it can. */
  readonly takesSize = input(true);
  readonly mayResize = input(true);
  readonly mayAddPlayers = input(true);
  readonly sizeWanted = output<LeagueSize>();
  readonly playersWanted = output();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => leagueSizeTexts[this.language()]);
  protected readonly sentences = computed(() => sizeSentences(this.advice(), this.language()));
  protected readonly ways = computed(() => {
    const { players, full, missing, smaller } = this.advice();
    if (!this.mayResize() || players === 0) return [];
    if (!this.takesSize()) return [{ size: full, label: this.texts().resize }];
    const sizes = smaller ? [full, smaller.size] : missing > 0 ? [] : [full];
    return sizes.map((size) => ({ size, label: this.texts().use(this.texts().size(size)) }));
  });
}
