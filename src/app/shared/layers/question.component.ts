import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';

import type { Question } from '../dialogs.service';
import { LayerDirective } from './layer.directive';

export interface WrittenAnswer {
  readonly placeholder: string;
  readonly longest: number;
}

/** A question in the middle of the screen, with the ways to answer it. */
@Component({
  selector: 'app-question',
  imports: [LayerDirective],
  template: `
    @let asked = question();
    @let field = written();
    <dialog
      role="alertdialog"
      aria-labelledby="question-heading"
      [attr.aria-describedby]="asked.message ? 'question-message' : null"
      [class]="asked.cssClass"
      [appLayer]="true"
      (closed)="answered.emit(undefined)"
    >
      <section>
        <h2 class="card-title" id="question-heading">{{ asked.heading }}</h2>
        @if (asked.message) {
          <p id="question-message">{{ asked.message }}</p>
        }
        @if (field) {
          <textarea
            #words
            class="input"
            rows="4"
            autofocus
            [attr.aria-label]="field.placeholder"
            [placeholder]="field.placeholder"
            [maxLength]="field.longest"
            (input)="text.set(words.value)"
          ></textarea>
        }
        <div class="ways">
          @if (asked.cancel; as cancel) {
            <button
              type="button"
              class="button quiet alert-button-role-cancel"
              [class]="asked.cssClass && asked.cssClass + '__cancel'"
              (click)="answered.emit(undefined)"
            >
              {{ cancel }}
            </button>
          }
          <button
            type="button"
            class="button"
            [class]="asked.cssClass && asked.cssClass + '__confirm'"
            [class.danger]="asked.destructive"
            (click)="answered.emit(text())"
          >
            {{ asked.confirm }}
          </button>
        </div>
      </section>
    </dialog>
  `,
  styles: `
    dialog {
      box-sizing: border-box;
      width: min(360px, 100vw - 2 * var(--space-4));
      max-height: calc(100dvh - 2 * var(--space-5));
      padding: 0;
      border: 0;
      border-radius: var(--corner-card);
      background: var(--surface);
      color: var(--ink);
      box-shadow: var(--shadow-layer);
    }

    #question-message {
      white-space: pre-line;
    }

    section {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
      padding: var(--space-5);
    }

    /* A question may have several lines. */
    p {
      color: var(--ink-soft);
      white-space: pre-line;
      overflow-wrap: break-word;
    }

    .ways {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
      margin-top: var(--space-2);
    }

    .button {
      flex: 1 1 130px;
      min-width: fit-content;
      padding: var(--space-1) var(--space-3);
      line-height: 1.25;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionComponent {
  readonly question = input.required<Question>();
  /** With it the answer is what the user writes. */
  readonly written = input<WrittenAnswer>();
  /** Undefined when they leave it. */
  readonly answered = output<string | undefined>();

  protected readonly text = signal('');
}
