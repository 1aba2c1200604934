import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-players-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminPlayersSectionComponent {
  readonly context = input.required<AdminDashboardContext>();
  /** The season's rosters are locked: its calendar can start. */
  readonly calendarSetupRequested = output();
}
