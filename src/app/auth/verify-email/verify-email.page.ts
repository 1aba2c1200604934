import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-verify-email',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Verificar email" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VerifyEmailPage {}
