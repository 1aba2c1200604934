import { Component, computed, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import {
  isSameSize,
  placesIn,
  type LeagueFormat,
  type SizeAdvice,
} from '../../domain/season-changes/league-size.rules';
import { leagueSizeAdvice, leagueSizeTexts, wayToSize } from './league-size.texts';

/** Explains which sizes the league can start with, and offers them as buttons. Can contain a paragraph and other buttons. */
@Component({
  selector: 'app-league-size-notice',
  template: `
    <ng-content select="p" />
    <p>{{ sentences() }}</p>
    <div class="ways">
      @if (surplus(); as count) {
        @let first = advice().ways[0]!;
        <button
          type="button"
          class="button small"
          [class.quiet]="first.moving + first.missing > 0"
          (click)="substitutesWanted.emit()"
        >
          {{ texts().toSubstitutes(count) }}
        </button>
      }
      @for (way of ways(); track way.label) {
        <button
          type="button"
          class="button small"
          [class.quiet]="way.moving + way.missing > 0 || advice().canFill"
          (click)="sizeWanted.emit(way.size)"
        >
          {{ way.label }}
        </button>
      }
      @if (hasWaiting() && (advice().missing > 0 || hasFreePlaces())) {
        <button type="button" class="button small" [class.quiet]="!advice().canFill" (click)="waitingWanted.emit()">
          {{ texts().showWaiting }}
        </button>
      }
      @if (advice().missing > 0 && mayAddPlayers()) {
        <button type="button" class="button quiet small" (click)="playersWanted.emit()">
          {{ texts().addPlayers }}
        </button>
      }
      <ng-content />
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
})
export class LeagueSizeNoticeComponent {
  readonly advice = input.required<SizeAdvice>();
  /** Whether this screen can change the league's size. If not, one button opens the screen that can. */
  readonly takesSize = input(true);
  readonly mayResize = input(true);
  readonly mayAddPlayers = input(true);
  readonly mayMovePlayers = input(true);
  /** Whether the club has players who could fill the divisions. */
  readonly hasWaiting = input(false);
  readonly sizeWanted = output<LeagueFormat>();
  /** Emits if the league keeps its size, and the players who are too many become substitutes. */
  readonly substitutesWanted = output();
  readonly playersWanted = output();
  readonly waitingWanted = output();

  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => leagueSizeTexts[this.language()]);
  protected readonly sentences = computed(() => leagueSizeAdvice(this.advice(), this.language()));
  /** How many players are too many, if the league has the right size without them. */
  protected readonly surplus = computed(() => {
    const { present, smaller } = this.advice();
    return this.mayMovePlayers() && smaller && isSameSize(smaller.size, present) ? smaller.waiting : 0;
  });
  protected readonly hasFreePlaces = computed(() => this.advice().players < placesIn(this.advice().present));
  protected readonly ways = computed(() => {
    const { present, players, missing, smaller, ways } = this.advice();
    if (!this.mayResize() || players === 0 || (missing > 0 && !smaller)) return [];
    // Don't offer the league's current size.
    const others = ways.filter(({ size }) => !isSameSize(size, present));
    if (!this.takesSize()) return others.slice(0, 1).map((way) => ({ ...way, label: this.texts().resize }));
    return others.map((way) => ({ ...way, label: wayToSize(way.size, present, this.language()) }));
  });
}
