import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-structure-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminStructureSectionComponent {
  readonly adminTexts = input.required<AdminDashboardTexts>();
  readonly playersSectionRequested = output();
}
