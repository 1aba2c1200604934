import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-platform-login',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="platform" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlatformLoginPage {}
