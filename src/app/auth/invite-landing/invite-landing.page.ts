import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-invite-landing',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Convite" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InviteLandingPage {}
