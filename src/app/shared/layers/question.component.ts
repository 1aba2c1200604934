import { Component, computed, input, linkedSignal, output } from '@angular/core';

import type { Question } from '../dialogs.service';
import { ValueDirective } from '../value.directive';
import { LayerDirective } from './layer.directive';

export interface WrittenAnswer {
  readonly placeholder: string;
  readonly longest: number;
  /** The text to correct. */
  readonly text?: string;
}

@Component({
  selector: 'app-question',
  imports: [LayerDirective, ValueDirective],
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
          <p id="question-message">
            @for (line of lines(); track $index) {
              <span [class.bold]="asked.boldLines?.includes(line)">{{
                line +
                  '
'
              }}</span>
            }
          </p>
        }
        @if (field) {
          <!-- A dialog with input comes back with its page. This one belongs to no page, and would ask the next user. -->
          <textarea
            class="input"
            rows="4"
            autofocus
            [attr.aria-label]="field.placeholder"
            [placeholder]="field.placeholder"
            [maxLength]="field.longest"
            [appValue]="text()"
            (appValueChange)="text.set($event)"
            (input)="$event.stopPropagation()"
          ></textarea>
        }
        <div class="app-dialog-foot">
          @if (asked.cancel; as cancel) {
            <button
              type="button"
              class="button quiet alert-button-role-cancel"
              [class]="asked.cssClass && asked.cssClass + '__cancel'"
              (click)="asked.instead?.(); answered.emit(undefined)"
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
      width: min(420px, 100vw - 2 * var(--space-4));
      max-height: calc(100dvh - 2 * var(--space-5));
      padding: 0;
      border: 0;
      border-radius: var(--corner-card);
      background: var(--surface);
      color: var(--ink);
      box-shadow: var(--shadow-layer);
    }

    section {
      --sheet-side: var(--space-5);

      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
      padding: var(--sheet-side);
    }

    /* Keeps line breaks of the message. */
    p {
      color: var(--ink-soft);
      white-space: pre-line;
      overflow-wrap: break-word;
    }

    .bold {
      color: var(--ink);
      font-weight: var(--weight-card);
    }

    /* These buttons are not at the edge of the screen, so they need no room for the system's bars. */
    .app-dialog-foot {
      bottom: 0;
      margin-bottom: calc(-1 * var(--sheet-side));
      padding-bottom: var(--space-3);
    }
  `,
})
export class QuestionComponent {
  readonly question = input.required<Question>();
  /** Adds a text field: its text is the answer. */
  readonly written = input<WrittenAnswer>();
  /** Emits the answer, or undefined if the user cancels. */
  readonly answered = output<string | undefined>();

  protected readonly text = linkedSignal(() => this.written()?.text ?? '');
  protected readonly lines = computed(() => this.question().message?.split('\n') ?? []);
}
