import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-password-action',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Conta" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PasswordActionPage {}
