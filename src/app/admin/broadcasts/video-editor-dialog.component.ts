import { Component, computed, input } from '@angular/core';

import { videoVisibilities } from '../../core/data/media/club-youtube-video.record';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ClassificationFieldsComponent } from './classification-fields.component';
import type { ClubLibraryTopic } from './club-library.topic';
import type { VideoEditorTopic } from './video-editor.topic';

@Component({
  selector: 'app-video-editor-dialog',
  imports: [PhrasePipe, ClassificationFieldsComponent, FeedbackLinesComponent, TranslatedDialogComponent],
  template: `
    @let saving = editor().savingVideo();
    <app-translated-dialog
      [wide]="true"
      [eyebrow]="'Organizar vídeo' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [heading]="shown()?.title ?? ''"
      [open]="editor().editingVideo() !== null"
      [locked]="saving"
      (closed)="editor().closeVideoEditor()"
    >
      <ng-template>
        @if (shown(); as video) {
          <div class="preview">
            @if (video.thumbnailUrl; as address) {
              <img [src]="address" alt="" decoding="async" />
            }
            <div class="small">
              <p>
                <strong>{{ library().formatBroadcastState(video) }}</strong>
              </p>
              <p class="soft numbers">{{ library().formatDate(video) }}</p>
              <a target="_blank" rel="noopener" [href]="video.youtubeUrl">Ver no YouTube ↗</a>
            </div>
          </div>
          <div class="pair">
            <label class="field">
              <span class="label">Estado</span>
              <select class="input" (change)="editor().updateEditorVisibility($event)">
                @for (visibility of visibilities; track visibility) {
                  <option [value]="visibility" [selected]="visibility === editor().editorVisibility()">
                    {{ library().formatVisibility(visibility) }}
                  </option>
                }
              </select>
            </label>
            <label class="featured">
              <input
                type="checkbox"
                [checked]="editor().editorFeatured()"
                (change)="editor().updateEditorFeatured($event)"
              />
              <span>
                <strong>Vídeo em destaque</strong>
                <span class="hint">Aparece no topo quando não existe um direto.</span>
              </span>
            </label>
          </div>
          <app-classification-fields withMatch [place]="editor().place" />
          <app-feedback-lines [error]="library().error()" />
          <div class="app-dialog-foot">
            <button type="button" class="button quiet" (click)="editor().closeVideoEditor()">Cancelar</button>
            <button type="button" class="button" (click)="editor().saveVideo()">
              {{ (saving ? 'A guardar…' : 'Guardar vídeo') | phrase }}
            </button>
          </div>
        }
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .preview {
      display: flex;
      align-items: center;
      gap: var(--space-4);
    }

    img {
      width: 160px;
      aspect-ratio: 16 / 9;
      border-radius: var(--corner-small);
      object-fit: cover;
    }

    a {
      display: inline-flex;
      align-items: center;
      min-height: var(--control-height-row);
      color: var(--primary-deep);
      font-weight: var(--weight-strong);
    }

    .pair {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(220px, 100%), 1fr));
      align-items: end;
      gap: var(--space-3) var(--space-4);
    }

    .featured {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 48px;
    }

    .featured > span {
      display: grid;
    }
  `,
})
export class VideoEditorDialogComponent {
  readonly editor = input.required<VideoEditorTopic>();
  readonly library = input.required<ClubLibraryTopic>();

  protected readonly visibilities = videoVisibilities;
  protected readonly shown = computed(() => this.editor().editingVideo());
}
