import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDown } from 'ionicons/icons';

import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { ClassesTopic } from './classes.topic';
import { getAvailableSpots, type TrainingScheduleDay } from './training-schedule.rules';

@Component({
  selector: 'app-class-schedule',
  imports: [IonIcon],
  host: { class: 'card' },
  template: `
    @let texts = classes().texts();
    @for (day of days(); track day.weekday) {
      @let expanded = expandedDays().has(day.weekday);
      <div class="day">
        <button type="button" class="toggle" [attr.aria-expanded]="expanded" (click)="dayToggled.emit(day.weekday)">
          <strong>{{ day.label }}</strong>
          <span class="soft numbers">{{ texts.scheduleCount(day.entries.length) }}</span>
          <ion-icon [icon]="chevronIcon" aria-hidden="true" [class.turned]="expanded" />
        </button>
        @if (expanded) {
          <div class="row heads small soft" aria-hidden="true">
            <span>{{ texts.time }}</span>
            <span>{{ texts.group }}</span>
          </div>
          @for (entry of day.entries; track entry.id) {
            <button type="button" class="row" (click)="classWanted.emit(entry.group)">
              <strong class="numbers">{{ entry.startTime }}</strong>
              <span>{{ classes().getLevelLabel(entry.group.level) }}</span>
              <span class="pill good numbers">{{ texts.spotCount(getAvailableSpots(entry.group)) }}</span>
              <span aria-hidden="true">›</span>
            </button>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      gap: 0;
      padding-block: var(--space-1);
    }

    .day + .day {
      border-top: 1px solid var(--line);
    }

    /* A wide window shows two days in each row. */
    @container (width >= 800px) {
      :host {
        grid-template-columns: repeat(auto-fit, minmax(380px, 1fr));
        column-gap: var(--space-6);
        align-items: start;
      }

      .day + .day:nth-child(2) {
        border-top: 0;
      }
    }

    button {
      width: 100%;
      border: 0;
      background: transparent;
      text-align: left;
    }

    .toggle {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 52px;
      padding: 0;
    }

    .toggle > strong {
      flex: 1;
    }

    strong {
      font-weight: var(--weight-card);
    }

    ion-icon {
      flex: none;
      font-size: 18px;
      transition: transform var(--time-control);
    }

    .turned {
      transform: rotate(180deg);
    }

    .row {
      display: grid;
      grid-template-columns: 58px minmax(0, 1fr) auto 10px;
      align-items: center;
      gap: var(--space-3);
      min-height: 48px;
      padding: 0;
    }

    .heads {
      min-height: 24px;
      font-weight: var(--weight-strong);
    }

    button.row + button.row {
      border-top: 1px solid var(--line);
    }

    /* With a large font size, the free spots are below the class. */
    @container (width < 15em) {
      .heads {
        display: none;
      }

      .toggle {
        flex-wrap: wrap;
        gap: 0 var(--space-3);
        padding-block: var(--space-2);
      }

      .toggle > strong {
        flex-basis: 100%;
      }

      .toggle > .soft {
        flex: 1;
      }

      .row {
        grid-template-columns: minmax(0, 1fr) auto;
        gap: var(--space-1) var(--space-2);
        padding-block: var(--space-2);
      }

      .row > :not(:last-child) {
        grid-column: 1;
        justify-self: start;
      }

      .row > :last-child {
        grid-area: 1 / 2 / span 3;
      }
    }
  `,
})
export class ClassScheduleComponent {
  readonly classes = input.required<ClassesTopic>();
  readonly days = input.required<readonly TrainingScheduleDay[]>();
  readonly expandedDays = input.required<ReadonlySet<number>>();
  readonly dayToggled = output<number>();
  readonly classWanted = output<TrainingGroup>();

  protected readonly chevronIcon = chevronDown;
  protected readonly getAvailableSpots = getAvailableSpots;
}
