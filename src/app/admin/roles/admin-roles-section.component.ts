import { ChangeDetectionStrategy, Component } from '@angular/core';

import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-roles-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminRolesSectionComponent {}
