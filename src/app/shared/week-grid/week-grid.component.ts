import { afterNextRender, Component, ElementRef, inject, input, signal } from '@angular/core';

import { weekGridTimes } from './week-cells.rules';
import type { WeekPaintingTopic } from './week-painting.topic';

const steps: Readonly<Record<string, readonly [rows: number, columns: number]>> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
};

/** A week in half-hours. The arrow keys move the focus in it, and Tab leaves it. */
@Component({
  selector: 'app-week-grid',
  host: {
    '(pointermove)': 'painting().handleAvailabilityGridPointerMove($event)',
    '(keydown)': 'move($event)',
    '(click)': 'reportInput()',
    '(window:pointerup)': 'painting().stopAvailabilityPaint($event)',
    '(window:pointercancel)': 'painting().cancelAvailabilityPaint()',
  },
  template: `
    <table [attr.aria-label]="label()">
      <thead>
        <tr>
          <th scope="col">{{ timeLabel() }}</th>
          @for (day of painting().availabilityGridDays(); track day.value) {
            <th scope="col">{{ day.label }}</th>
          }
        </tr>
      </thead>
      <tbody>
        @for (time of times; track time; let row = $index) {
          <tr [class.half]="time.endsWith('30')">
            <th scope="row" class="numbers">{{ time }}</th>
            @for (day of painting().availabilityGridDays(); track day.value; let column = $index) {
              <td>
                <button
                  type="button"
                  data-availability-cell
                  [attr.data-availability-day]="day.value"
                  [attr.data-availability-time]="time"
                  [attr.aria-label]="painting().availabilityCellAriaLabel(day, time)"
                  [attr.aria-pressed]="painting().isAvailabilityCellSelected(day.value, time)"
                  [tabIndex]="row === focused().row && column === focused().column ? 0 : -1"
                  (focus)="focused.set({ row, column })"
                  (pointerdown)="painting().startAvailabilityPaint(day.value, time, $event)"
                  (click)="pressWithoutPointer($event, day.value, time)"
                ></button>
              </td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    :host {
      display: block;
      /* Keeps its headers below the buttons of the dialog. */
      isolation: isolate;
      overflow: auto;
      border: 1px solid var(--line);
      border-radius: var(--corner-control);
      overscroll-behavior: contain;
      scroll-padding: 36px 0 0 3.4rem;
      touch-action: pan-x pan-y;
      user-select: none;
    }

    /* Wide enough for touch, and for the names of the days. */
    table {
      width: 100%;
      min-width: calc(3.2rem + 7 * max(44px, 2rem));
      border-collapse: separate;
      border-spacing: 0;
      table-layout: fixed;
    }

    th,
    td {
      padding: 0;
      border-bottom: 1px solid var(--line);
    }

    .half > * {
      border-bottom-color: color-mix(in srgb, var(--ink-faint) 55%, var(--line));
    }

    th {
      position: sticky;
      z-index: 1;
      background: var(--surface);
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-strong);
      text-align: center;
    }

    thead th {
      z-index: 2;
      top: 0;
      height: 34px;
    }

    th:first-child {
      left: 0;
      width: 3.2rem;
    }

    thead th:first-child {
      z-index: 3;
    }

    td {
      border-left: 1px solid var(--line);
    }

    button {
      display: block;
      width: 100%;
      height: 44px;
      padding: 0;
      border: 0;
      background: transparent;
    }

    button[aria-pressed='true'] {
      background: var(--primary-fill);
    }

    button:focus-visible {
      outline-offset: -3px;
      outline-color: var(--ink);
    }

    @media (width >= 600px) and (pointer: fine) {
      button {
        height: 26px;
      }
    }
  `,
})
export class WeekGridComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  readonly painting = input.required<WeekPaintingTopic>();
  readonly label = input.required<string>();
  readonly timeLabel = input.required<string>();
  /** The first visible time of an empty week. Earlier ones need scrolling. */
  readonly startsAt = input('');

  protected readonly times = weekGridTimes;
  protected readonly focused = signal({ row: 0, column: 0 });

  constructor() {
    // Scrolls to the first selected time, which could be below the visible part.
    afterNextRender(() => {
      const grid = this.element.nativeElement;
      const rows = [...grid.querySelectorAll<HTMLElement>('tbody tr')];
      const chosen = rows.findIndex((row) => row.querySelector('[aria-pressed="true"]') !== null);
      const first = chosen < 0 ? weekGridTimes.indexOf(this.startsAt()) : chosen;
      if (first < 0) return;
      this.focused.set({ row: first, column: 0 });
      grid.scrollTop = rows[first]!.offsetTop - grid.querySelector('thead')!.offsetHeight;
    });
  }

  /** A dialog with input opens again with its page. */
  protected reportInput(): void {
    this.element.nativeElement.dispatchEvent(new Event('input', { bubbles: true }));
  }

  protected move(event: KeyboardEvent): void {
    const [rows, columns] = steps[event.key] ?? [];
    if (rows === undefined || columns === undefined) return;
    event.preventDefault();
    const { row, column } = this.focused();
    const target = this.element.nativeElement.querySelectorAll('tbody tr')[row + rows]?.querySelectorAll('button')[
      column + columns
    ];
    target?.focus();
  }

  /** A pointer has already painted when its click fires. Keys and screen readers only fire a click. */
  protected pressWithoutPointer({ detail }: MouseEvent, dayOfWeek: number, time: string): void {
    if (detail === 0) this.painting().toggleAvailabilityCell(dayOfWeek, time);
  }
}
