import { Component, computed, input, linkedSignal, output } from '@angular/core';

import type { AppLanguage, InLanguages } from '../core/language/app-language';
import type { LeagueStructureSettings } from '../core/data/leagues/league-structure.record';
import type { Match } from '../core/data/matches/match.record';
import { clock } from '../core/tools/clock';
import { setProblemIn } from '../domain/matches/match-score.texts';
import { slotLabelOf } from '../domain/matches/match-words.rules';
import { DialogComponent } from './dialog.component';
import { FeedbackLinesComponent } from './feedback-lines.component';
import { ScoreFieldsComponent, type ScoreFieldSet, type TypedGames } from './score-fields.component';
import { unsavedTexts } from './unsaved.texts';

const ptPT = {
  heading: 'Submeter resultado',
  close: 'Fechar',
  cancel: 'Cancelar',
  submitting: 'A submeter...',
  timeOpen: 'Hora por definir',
  fill: 'Preenche os sets jogados. Se o jogo terminou em dois sets, deixa o terceiro vazio.',
  fillPlayed: 'Preenche os sets jogados.',
  fillAll: 'Preenche os sets jogados. Esta liga permite registar o set extra mesmo quando o jogo já ficou decidido.',
  saved: 'Sem alterações pendentes.',
  official:
    'Os jogadores deste jogo podem submeter o resultado. Fica oficial quando três jogadores concordarem no chat do jogo, ou quando um admin confirmar.',
};

const texts: InLanguages<typeof ptPT> = {
  'pt-PT': ptPT,
  'en-GB': {
    heading: 'Submit result',
    close: 'Close',
    cancel: 'Cancel',
    submitting: 'Submitting...',
    timeOpen: 'Time to be confirmed',
    fill: 'Fill in the played sets. If the match ended in two sets, leave the third one empty.',
    fillPlayed: 'Fill in the played sets.',
    fillAll: 'Fill in the played sets. This league allows the extra set even after the match is already decided.',
    saved: 'No pending changes.',
    official:
      'Players in this match can submit the result. It becomes official once three players agree in the match chat, or an admin confirms it.',
  },
  'es-ES': {
    heading: 'Enviar resultado',
    close: 'Cerrar',
    cancel: 'Cancelar',
    submitting: 'Enviando...',
    timeOpen: 'Hora por definir',
    fill: 'Rellena los sets jugados. Si el partido terminó en dos sets, deja el tercero vacío.',
    fillPlayed: 'Rellena los sets jugados.',
    fillAll: 'Rellena los sets jugados. Esta liga permite registrar el set extra aunque el partido ya esté decidido.',
    saved: 'No hay cambios pendientes.',
    official:
      'Los jugadores de este partido pueden enviar el resultado. Será oficial cuando tres jugadores estén de acuerdo en el chat del partido, o cuando un admin lo confirme.',
  },
};

/** An additional button for managers. */
export interface ResultAction {
  readonly label: string;
  readonly run: () => unknown;
}

/** The form for the games of each set, used on all pages that submit a result. */
@Component({
  selector: 'app-result-sheet',
  imports: [DialogComponent, FeedbackLinesComponent, ScoreFieldsComponent],
  template: `
    @let words = texts();
    <app-dialog
      [heading]="words.heading"
      [closeLabel]="words.close"
      [open]="open()"
      [locked]="busy()"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (day(); as day) {
          <p class="day numbers">{{ day }}</p>
        }
        <p class="soft">{{ whatToFill() }}</p>
        <app-score-fields
          [teams]="teams()"
          [sets]="sets()"
          [disabled]="!canType()"
          [problem]="problem()"
          (typed)="isChanged.set(true); typed.emit($event)"
        />
        @if (isPlayer()) {
          <p class="hint">{{ words.official }}</p>
        }
        @if (note(); as text) {
          <p class="notice warn" role="status">{{ text }}</p>
        } @else if (unsaved() !== undefined) {
          <!-- Both messages use the same space, reserved from the start, so that the fields don't move while typing. -->
          <div class="states" role="status">
            <p class="notice good" [class.shown]="isChanged() && !unsaved()">{{ words.saved }}</p>
            <p class="notice warn" [class.shown]="unsaved() && !busy()">{{ unsavedTexts[language()] }}</p>
          </div>
        }
        <app-feedback-lines [error]="problem() ? null : error()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="closed.emit()">
            {{ words.cancel }}
          </button>
          @for (action of others(); track action.label) {
            <button type="button" class="button quiet" (click)="action.run()">
              {{ action.label }}
            </button>
          }
          @if (canSubmit()) {
            <button type="button" class="button" (click)="submitted.emit()">
              {{ busy() ? words.submitting : words.heading }}
            </button>
          }
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .day {
      font-weight: var(--weight-card);
    }

    .states {
      display: grid;
    }

    .states > * {
      grid-area: 1 / 1;
    }

    .states > :not(.shown) {
      visibility: hidden;
    }
  `,
})
export class ResultSheetComponent {
  readonly language = input.required<AppLanguage>();
  readonly open = input.required<boolean>();
  readonly busy = input(false);
  /** The match of the result. The sheet shows its time. */
  readonly match = input<Match | null>();
  readonly teams = input.required<readonly string[]>();
  readonly sets = input.required<readonly ScoreFieldSet[]>();
  /** The rules of the league. Undefined until it is loaded. */
  readonly rules = input.required<LeagueStructureSettings | undefined>();
  readonly isPlayer = input(true);
  readonly canType = input(true);
  readonly canSubmit = input(true);
  readonly others = input<readonly ResultAction[]>([]);
  /** Says why the typed result can no longer be submitted, as when another player was faster. */
  readonly note = input<string | null>();
  /** Whether typed sets are not stored yet. If undefined, that isn't shown. */
  readonly unsaved = input<boolean>();
  readonly error = input<string | null>(null);
  readonly typed = output<TypedGames>();
  readonly submitted = output();
  readonly closed = output();

  protected readonly texts = computed(() => texts[this.language()]);
  protected readonly unsavedTexts = unsavedTexts;
  /** Whether the user has typed something since the sheet was opened. */
  protected readonly isChanged = linkedSignal({ source: this.open, computation: () => false });
  protected readonly day = computed(() => {
    const match = this.match();
    return match?.scheduledDate
      ? slotLabelOf(match, this.language(), { date: '', time: this.texts().timeOpen }, clock.today())
      : '';
  });
  /** The last set is only optional in a match of three sets. */
  protected readonly whatToFill = computed(() => {
    const { fill, fillAll, fillPlayed } = this.texts();
    const sets = this.sets().length;
    if (sets > 1 && this.rules()?.allowAllSetsAfterWinner) return fillAll;
    return sets === 3 ? fill : fillPlayed;
  });
  /** The error of a single set, which is shown below that set. */
  protected readonly problem = computed(() => setProblemIn(this.error()));
}
