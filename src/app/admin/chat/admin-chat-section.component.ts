import { ChangeDetectionStrategy, Component, input } from '@angular/core';

import type { AdminChatPermissions } from '../shared/admin-dashboard-context';
import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-chat-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminChatSectionComponent {
  readonly permissions = input<AdminChatPermissions>();
}
