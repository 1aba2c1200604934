import { Component, input, output } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';

/** The weekdays, Monday first. `day` is the number that the database stores. */
const weekdays = [
  { day: 1, name: 'Seg' },
  { day: 2, name: 'Ter' },
  { day: 3, name: 'Qua' },
  { day: 4, name: 'Qui' },
  { day: 5, name: 'Sex' },
  { day: 6, name: 'Sáb' },
  { day: 0, name: 'Dom' },
] as const;

export const toggledDay = (days: readonly number[], day: number): readonly number[] =>
  days.includes(day) ? days.filter((other) => other !== day) : [...days, day].sort((a, b) => a - b);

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
        (click)="chosen.emit(toggledDay(days(), weekday.day))"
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
  readonly chosen = output<readonly number[]>();
  protected readonly weekdays = weekdays;
  protected readonly toggledDay = toggledDay;
}
