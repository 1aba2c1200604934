import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { calendarOutline } from 'ionicons/icons';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import type { StructureSaveTopic } from './structure-save.topic';

/** Asks for confirmation before rules are stored for the next season. */
@Component({
  selector: 'app-deferral-dialog',
  imports: [PhrasePipe, IonIcon, TranslatedDialogComponent],
  template: `
    <app-translated-dialog
      [eyebrow]="('Época ativa protegida' | phrase) + (save().leagueName() && ' · ' + save().leagueName())"
      [heading]="'Guardar alterações para a próxima época?' | phrase"
      [open]="save().deferralOpen()"
      [locked]="save().saving()"
      (closed)="save().cancelDeferredStructureSave()"
    >
      <ng-template>
        <div class="told">
          <ion-icon [icon]="icon" aria-hidden="true" />
          <p>
            A estrutura, as divisões, os jogos e a classificação da época atual não serão alterados. Estas regras ficam
            preparadas e serão aplicadas automaticamente quando a próxima época for criada.
          </p>
        </div>
        @if (tablesChanged()) {
          <p class="notice">
            <span>As alterações feitas em </span><strong>Tabela e Ranking</strong
            ><span> são a única exceção e serão aplicadas já à época ativa.</span>
          </p>
        }
        @if (exception(); as sentence) {
          <p class="notice">{{ sentence }}</p>
        }
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="save().cancelDeferredStructureSave()">Cancelar</button>
          <button type="button" class="button" (click)="save().confirmDeferredStructureSave()">
            {{ save().saving() ? savingLabel() : ('Guardar para próxima época' | phrase) }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .told {
      display: flex;
      gap: var(--space-3);
    }

    ion-icon {
      flex: none;
      color: var(--primary-deep);
      font-size: 24px;
    }
  `,
})
export class DeferralDialogComponent {
  protected readonly icon = calendarOutline;
  readonly save = input.required<StructureSaveTopic>();
  readonly tablesChanged = input.required<boolean>();
  /** Says which other rules apply at once. */
  readonly exception = input('');
  readonly savingLabel = input.required<string>();
}
