import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-matches-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminMatchesSectionComponent {
  readonly context = input.required<AdminDashboardContext>();
  /** The players section has just locked the rosters: open the way into the calendar. */
  readonly openCalendarInitializationOnLoad = input(false);
  readonly calendarInitializationFlowHandled = output();
}
