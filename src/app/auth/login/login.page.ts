import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-login',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Entrar" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoginPage {}
