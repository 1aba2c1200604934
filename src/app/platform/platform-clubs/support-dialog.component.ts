import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ValueDirective } from '../../shared/value.directive';
import type { ClubListTopic } from './club-list.topic';
import type { SupportStartTopic } from './support-start.topic';

@Component({
  selector: 'app-support-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    <app-translated-dialog
      [eyebrow]="'Suporte auditado' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [heading]="'Abrir {0}' | phrase: club()?.name"
      [open]="support().supportClub() !== null"
      [locked]="support().openingSupport()"
      (closed)="support().closeSupport()"
    >
      <ng-template>
        <form novalidate (submit)="$event.preventDefault(); support().startSupport()">
          <p class="soft">A sessão usa a tua identidade real, fica limitada a este clube e expira em 60 minutos.</p>
          <label class="field">
            <span class="label">Motivo do acesso</span>
            <textarea
              class="input"
              rows="3"
              maxlength="300"
              placeholder="Ex.: validar configuração reportada pelo Club Owner"
              [appValue]="support().supportReason()"
              (input)="support().onSupportReasonInput($event)"
            ></textarea>
            <span class="hint">O motivo, o utilizador, o clube e o início/fim da sessão ficam registados.</span>
          </label>
          <div class="notice">
            <p class="strong">Sem impersonação</p>
            <p class="small">As ações continuam associadas ao Super Administrador da plataforma.</p>
          </div>
          <app-feedback-lines [error]="list().error()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="support().closeSupport()">Cancelar</button>
            <button type="submit" class="button" [disabled]="!support().canStartSupport()">
              {{ (support().openingSupport() ? 'A preparar...' : 'Abrir em suporte') | phrase }}
            </button>
          </div>
        </form>
      </ng-template>
    </app-translated-dialog>
  `,
  styleUrl: './dialog-form.css',
})
export class SupportDialogComponent {
  readonly support = input.required<SupportStartTopic>();
  readonly list = input.required<ClubListTopic>();

  protected readonly club = computed(() => this.support().supportClub());
}
