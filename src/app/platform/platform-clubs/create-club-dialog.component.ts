import { Component, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ValueDirective } from '../../shared/value.directive';
import type { ClubCreationTopic } from './club-creation.topic';
import type { ClubListTopic } from './club-list.topic';

@Component({
  selector: 'app-create-club-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    <app-translated-dialog
      [eyebrow]="'Novo cliente' | phrase"
      [heading]="'Criar clube' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [open]="creation().createOpen()"
      [locked]="list().saving()"
      (closed)="creation().closeCreate()"
    >
      <ng-template>
        <form novalidate (submit)="$event.preventDefault(); creation().createClub()">
          <p class="soft">É criado um ambiente vazio e independente para o cliente.</p>
          <label class="field">
            <span class="label">Nome do clube</span>
            <input
              class="input"
              autocapitalize="words"
              autocomplete="off"
              placeholder="Ex.: Clube Marlume"
              [appValue]="creation().clubName()"
              (input)="creation().onClubNameInput($event)"
            />
          </label>
          <label class="field">
            <span class="label">Identificador</span>
            <input
              class="input"
              autocomplete="off"
              autocapitalize="none"
              spellcheck="false"
              placeholder="clube-marlume"
              [appValue]="creation().clubSlug()"
              (input)="creation().onClubSlugInput($event)"
            />
            <span class="hint">Usado internamente para separar os dados do clube.</span>
          </label>
          <div class="part">
            <h3 class="strong">Club Owner</h3>
            <p class="small soft">Administrador único da app deste clube.</p>
          </div>
          <div class="pair">
            <label class="field">
              <span class="label">Nome</span>
              <input
                class="input"
                autocapitalize="words"
                autocomplete="off"
                placeholder="Nome do responsável"
                [appValue]="creation().ownerName()"
                (input)="creation().onOwnerNameInput($event)"
              />
            </label>
            <label class="field">
              <span class="label">Email</span>
              <input
                class="input"
                type="email"
                autocomplete="off"
                autocapitalize="none"
                placeholder="responsavel@exemplo.com"
                [appValue]="creation().ownerEmail()"
                (input)="creation().onOwnerEmailInput($event)"
              />
            </label>
          </div>
          <div class="notice">
            <p class="strong">Primeiro acesso</p>
            <p class="small">
              Se o email ainda não tiver conta, recebe uma ligação segura para definir a primeira password.
            </p>
          </div>
          <app-feedback-lines [error]="list().error()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="creation().closeCreate()">Cancelar</button>
            <button type="submit" class="button" [disabled]="!creation().canCreate()">
              {{ (list().saving() ? 'A criar...' : 'Criar clube') | phrase }}
            </button>
          </div>
        </form>
      </ng-template>
    </app-translated-dialog>
  `,
  styleUrl: './dialog-form.css',
})
export class CreateClubDialogComponent {
  readonly creation = input.required<ClubCreationTopic>();
  readonly list = input.required<ClubListTopic>();
}
