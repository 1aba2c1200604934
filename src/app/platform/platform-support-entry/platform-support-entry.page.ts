import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-platform-support-entry',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="support" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlatformSupportEntryPage {}
