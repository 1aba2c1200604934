import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-visual-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminVisualSectionComponent {
  readonly adminTexts = input.required<AdminDashboardTexts>();
}
