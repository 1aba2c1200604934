import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-overview-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminOverviewSectionComponent {
  readonly context = input.required<AdminDashboardContext>();
  readonly league = input.required<League>();
}
