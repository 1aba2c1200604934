import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-setup-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminSetupSectionComponent {
  readonly adminTexts = input.required<AdminDashboardTexts>();
  /** Only the wizard and the way into it: there is no league yet. */
  readonly launcherOnly = input(false);
  readonly setupCompleted = output();
  readonly sectionRequested = output<'structure' | 'players' | 'matches'>();

  openSetupWizard(): void {
    // The wizard isn't there yet.
  }
}
