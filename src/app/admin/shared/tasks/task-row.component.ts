import { Component, DestroyRef, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';

import type { InLanguages } from '../../../core/language/app-language';
import { AppLanguageService } from '../../../core/language/app-language.service';
import type { TaskRow } from './task-list';

const ptPT = { done: 'Resolvido', refused: 'Recusado' };
const outcomeTexts: InLanguages<typeof ptPT> = {
  'pt-PT': ptPT,
  'en-GB': { done: 'Done', refused: 'Declined' },
  'es-ES': { done: 'Resuelto', refused: 'Rechazada' },
};

/** The row of a task. When the task is done, a mark replaces the buttons, and the row keeps its height. */
@Component({
  selector: 'app-task-row, [appTaskRow]',
  host: {
    class: 'task-row',
    '[class.task-done]': 'appTaskRow().isDone',
    '[style.min-height.px]': 'appTaskRow().isDone ? openHeight : null',
  },
  template: `
    <ng-content />
    @if (appTaskRow().isDone) {
      @let texts = languages.resolve(outcomeTexts);
      @if (isRefused()) {
        <span class="pill plain task-mark">{{ texts.refused }}</span>
      } @else {
        <span class="pill good task-mark"><span aria-hidden="true">✓</span> {{ texts.done }}</span>
      }
    }
  `,
  // The buttons belong to other components.
  encapsulation: ViewEncapsulation.None,
  styles: `
    .task-row {
      position: relative;
      box-sizing: border-box;
    }

    .task-done :is(.button, .act) {
      visibility: hidden;
    }

    .task-done .pill:is(.warn, .bad) {
      background: var(--ground);
      color: var(--ink-soft);
    }

    .task-mark {
      position: absolute;
      right: 0;
      bottom: var(--space-4);
    }

    .card > .task-mark {
      right: var(--space-4);
    }

    /* Without buttons, there is no room for the mark. Only screen readers need it: the row has a mark of its own. */
    .task-row:not(:has(.button, .act)) > .task-mark {
      clip-path: inset(50%);
    }
  `,
})
export class TaskRowComponent {
  readonly appTaskRow = input.required<TaskRow<unknown>>();
  /** Whether the task was a request that an admin has declined. */
  readonly isRefused = input(false);

  protected readonly languages = inject(AppLanguageService);
  protected readonly outcomeTexts = outcomeTexts;
  /** Some lines of a row, such as the players' answers, disappear when the task is done. */
  protected openHeight = 0;

  constructor() {
    const { nativeElement: row } = inject<ElementRef<HTMLElement>>(ElementRef);
    const size = new ResizeObserver(() => {
      if (!this.appTaskRow().isDone) this.openHeight = row.offsetHeight;
    });
    size.observe(row);
    inject(DestroyRef).onDestroy(() => size.disconnect());
  }
}
