import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-profile',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Perfil" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfilePage {}
