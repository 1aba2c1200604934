import { Component, input } from '@angular/core';

import { DialogComponent } from '../../shared/dialog.component';
import type { StructureSaveTopic } from './structure-save.topic';
import type { StructureTexts } from './structure.texts';

/** Asks for confirmation before new rules change a season without matches. */
@Component({
  selector: 'app-at-once-dialog',
  imports: [DialogComponent],
  template: `
    @let words = texts().atOnce;
    <app-dialog
      [eyebrow]="save().leagueName()"
      [heading]="words.question"
      [open]="save().atOnceOpen()"
      [locked]="save().saving()"
      (closed)="save().cancelDeferredStructureSave()"
    >
      <ng-template>
        @for (sentence of save().consequences(); track sentence) {
          <p>{{ sentence }}</p>
        }
        @if (!save().mayApplyAtOnce()) {
          <p class="notice warn">{{ words.mayNotMove }}</p>
        }
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="save().cancelDeferredStructureSave()">
            {{ words.cancel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="!save().mayApplyAtOnce()"
            (click)="save().confirmDeferredStructureSave()"
          >
            {{ words.confirm }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
})
export class AtOnceDialogComponent {
  readonly save = input.required<StructureSaveTopic>();
  readonly texts = input.required<StructureTexts>();
}
