import { Component, input } from '@angular/core';

import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { SeasonExitTopic } from './season-exit.topic';

/** Removes a player from a locked roster, with options for the replacement and the points. */
@Component({
  selector: 'app-season-exit-dialog',
  imports: [TranslatedDialogComponent, ValueDirective],
  template: `
    @let words = topic().texts();
    @let leaving = topic().exit();
    <app-translated-dialog
      [eyebrow]="words.eyebrow"
      [heading]="words.title(leaving?.member?.displayName ?? '')"
      [closeLabel]="topic().cancelLabel()"
      [open]="leaving !== undefined"
      [locked]="topic().isSaving()"
      (closed)="topic().closeSeasonExitModal()"
    >
      <ng-template>
        @if (leaving && topic().analysis(); as analysis) {
          <p class="pills">
            <span class="pill plain">{{ where() }}</span>
            <span class="pill plain">{{ words.destination[leaving.destination] }}</span>
          </p>
          <div class="notice">
            <strong>{{ words.analysis(analysis.playedMatches.length, analysis.remainingMatches.length) }}</strong>
            <p class="small">{{ words.warning }}</p>
          </div>
          @if (topic().withoutResult(); as advice) {
            <p class="notice warn">{{ advice }}</p>
          }
          @if (topic().candidates().length > 0) {
            <label class="field">
              <span class="label">{{ words.replacement }}</span>
              <select #chosen class="input" (change)="topic().chooseReplacement(chosen.value)">
                <option value="">{{ words.createSub }}</option>
                @for (player of topic().candidates(); track player.id) {
                  <option [value]="player.id" [selected]="player.id === topic().replacement()?.id">
                    {{ topic().candidateNames()[$index] }}
                  </option>
                }
              </select>
              <span class="hint">{{ words.replacementHint }}</span>
            </label>
          }
          <label class="field">
            <span class="label">{{ words.reason }}</span>
            <textarea
              class="input"
              rows="3"
              [placeholder]="words.reasonPlaceholder"
              [(appValue)]="topic().reason"
            ></textarea>
          </label>
          @if (analysis.playedMatches.length > 0) {
            <label class="check">
              <input
                #ticked
                type="checkbox"
                [checked]="topic().annulsPoints()"
                (change)="topic().annulsPoints.set(ticked.checked)"
              />
              {{ words.annulPoints }}
            </label>
          }
        }
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="topic().closeSeasonExitModal()">
            {{ topic().cancelLabel() }}
          </button>
          <button type="button" class="button danger" (click)="topic().confirmSeasonExit()">
            {{ topic().isSaving() ? words.saving : words.confirm }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .pills {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    .check {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 44px;
    }

    .check input {
      flex: none;
      width: 22px;
      height: 22px;
      margin: 0;
      accent-color: var(--bad);
    }
  `,
})
export class SeasonExitDialogComponent {
  readonly topic = input.required<SeasonExitTopic>();
  readonly where = input.required<string>();
}
