import { Component, input, output } from '@angular/core';

import type { WorkSection } from '../../shared/admin-work/admin-work.service';

/** Open tasks of an admin in one section. */
export interface WaitingWork {
  readonly section: WorkSection;
  readonly label: string;
  /** Undefined until it is counted. */
  readonly count: number | undefined;
}

/** The number of open tasks in each section. Only for phones, where the menu with these numbers is closed. */
@Component({
  selector: 'app-waiting-tiles',
  template: `
    <h2 class="card-title">{{ heading() }}</h2>
    <div class="tiles">
      @for (work of works(); track work.section) {
        <button type="button" [class.waits]="work.count" (click)="chosen.emit(work.section)">
          <strong class="numbers">{{ work.count ?? '–' }}</strong>
          <span>{{ work.label }}</span>
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: none;
    }

    @media (width <= 760px) {
      :host {
        display: grid;
        gap: var(--space-2);
      }
    }

    .tiles {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(4.3rem, 1fr));
      gap: var(--space-2);
    }

    button {
      display: grid;
      justify-items: center;
      align-content: center;
      min-width: 0;
      min-height: 64px;
      padding: var(--space-2) 2px;
      border: 0;
      border-radius: var(--corner-control);
      background: var(--surface);
      box-shadow: var(--shadow-card);
      color: var(--ink-soft);
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
      line-height: 1.2;
    }

    strong {
      font-size: calc(20rem / 15);
      font-weight: var(--weight-title);
    }

    .waits {
      background: var(--warn-wash);
      color: var(--warn);
    }
  `,
})
export class WaitingTilesComponent {
  readonly heading = input.required<string>();
  readonly works = input.required<readonly WaitingWork[]>();
  readonly chosen = output<WorkSection>();
}
