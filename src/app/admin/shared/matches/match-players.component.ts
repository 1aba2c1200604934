import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import type { MatchAvatarItem } from './match-avatars.rules';
import { PlayerPillComponent } from './player-pill.component';

/** Who plays whom. */
@Component({
  selector: 'app-match-players',
  imports: [PlayerPillComponent],
  template: `
    @for (team of teams(); track $index) {
      <span class="team">
        @if ($index === 1) {
          <span class="soft small">vs</span>
        }
        @for (player of team; track $index) {
          <app-player-pill [player]="player" [language]="language()" />
        }
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2) var(--space-3);
      min-width: 0;
    }

    .team {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-width: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MatchPlayersComponent {
  readonly players = input.required<readonly MatchAvatarItem[]>();
  /** Of the cards that the players then have. */
  readonly language = input<AppLanguage>();

  protected readonly teams = computed(() => [this.players().slice(0, 2), this.players().slice(2, 4)]);
}
