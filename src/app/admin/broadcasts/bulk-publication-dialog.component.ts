import { Component, input, linkedSignal } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ClassificationFieldsComponent } from './classification-fields.component';
import type { ClubLibraryTopic } from './club-library.topic';
import type { VideoLibraryTopic } from './video-library.topic';

/** Publishes several videos at once, with the same classification or none. */
@Component({
  selector: 'app-bulk-publication-dialog',
  imports: [PhrasePipe, ClassificationFieldsComponent, FeedbackLinesComponent, TranslatedDialogComponent],
  template: `
    @let publishing = videos().publishingVideos();
    <app-translated-dialog
      [wide]="true"
      [eyebrow]="'Publicação em lote' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [heading]="'Publicar {0} vídeo(s)?' | phrase: count()"
      [open]="videos().pendingBulkVideoIds().length > 0"
      [locked]="publishing"
      (closed)="videos().closeBulkPublishConfirmation()"
    >
      <ng-template>
        <div>
          <h3 class="card-title">Classificação comum (opcional)</h3>
          <p class="soft">
            Aplica a mesma organização a todos os vídeos. Sem Liga, ficam como conteúdo geral do clube.
          </p>
        </div>
        <app-classification-fields [place]="videos().place" />
        <div class="notice">
          <strong>Os vídeos ficam imediatamente disponíveis.</strong>
          <p class="small">
            O mini card “Transmissões” aparecerá na homepage e os jogadores poderão abrir estes conteúdos.
          </p>
        </div>
        <app-feedback-lines [error]="library().error()" />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="videos().closeBulkPublishConfirmation()">Cancelar</button>
          <button type="button" class="button" (click)="videos().confirmBulkPublish()">
            {{ (publishing ? 'A publicar…' : 'Confirmar publicação') | phrase }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
})
export class BulkPublicationDialogComponent {
  readonly videos = input.required<VideoLibraryTopic>();
  readonly library = input.required<ClubLibraryTopic>();

  /** The number of videos in the heading. It stays visible while the dialog closes. */
  protected readonly count = linkedSignal<number, number>({
    source: () => this.videos().pendingBulkVideoIds().length,
    computation: (now, before) => now || (before?.value ?? 0),
  });
}
