import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-admin-dashboard',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="admin" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminDashboardPage {}
