import { Component, input, output } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { weekdays } from './weekdays';

/** A button for each day of the week, to choose several. */
@Component({
  selector: 'app-weekdays',
  imports: [PhrasePipe],
  template: `
    @for (weekday of weekdays; track weekday.day) {
      <button
        type="button"
        class="chip"
        [attr.aria-pressed]="days().includes(weekday.day)"
        (click)="toggled.emit(weekday.day)"
      >
        {{ weekday.name | phrase }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(7, minmax(0, 1fr));
      gap: 6px;
      max-width: 440px;
    }

    .chip {
      min-height: var(--control-height);
      padding: 0;
    }
  `,
  host: { role: 'group' },
})
export class WeekdaysComponent {
  readonly days = input.required<readonly number[]>();
  readonly toggled = output<number>();
  protected readonly weekdays = weekdays;
}
