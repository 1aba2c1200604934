import { afterRenderEffect, Component, computed, ElementRef, input, output, viewChildren } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { showInRow } from '../../shared/in-sight';
import { LogoComponent } from '../../shared/logo.component';
import { leagueMark } from './league-mark.rules';

/** Selects the league of a section. Hidden if there is only one. */
@Component({
  selector: 'app-league-choice',
  imports: [PhrasePipe, LogoComponent],
  template: `
    @if (marked().length > 1) {
      <div class="chips" role="group" [attr.aria-label]="label() ?? ('Selecionar liga' | phrase)">
        @for (option of marked(); track option.league.id) {
          <button
            #chip
            type="button"
            class="chip"
            [attr.aria-pressed]="option.league.id === selectedId()"
            (click)="chosen.emit(option.league)"
          >
            <app-logo [initials]="option.mark.initials" [url]="option.mark.logoUrl" [colour]="option.mark.colour" />
            {{ option.league.name }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    :host(:not(:has(button))) {
      display: none;
    }

    .chips {
      margin: -3px;
      padding-left: 3px;
    }

    .chip {
      --logo-size: 28px;

      display: flex;
      align-items: center;
      gap: var(--space-2);
      padding-left: var(--space-2);
    }

    /* Separates a dark logo from the selected chip. */
    .chip[aria-pressed='true'] > app-logo {
      box-shadow: 0 0 0 1px rgb(255 255 255 / 35%);
    }
  `,
})
export class LeagueChoiceComponent {
  readonly leagues = input.required<readonly League[]>();
  readonly selectedId = input.required<string | undefined>();
  readonly label = input<string>();
  readonly chosen = output<League>();

  protected readonly marked = computed(() => this.leagues().map((league) => ({ league, mark: leagueMark(league) })));
  private readonly chips = viewChildren<ElementRef<HTMLElement>>('chip');
  private readonly selectedChip = computed(() => {
    const place = this.leagues().findIndex(({ id }) => id === this.selectedId());
    return this.chips()[place]?.nativeElement;
  });

  constructor() {
    afterRenderEffect(() => {
      const chip = this.selectedChip();
      if (!chip) return;
      const [own, row] = [chip.getBoundingClientRect(), chip.parentElement!.getBoundingClientRect()];
      // A chip that was in sight stays under the finger.
      if (own.left < row.left || own.right > row.right) showInRow(chip);
    });
  }
}
