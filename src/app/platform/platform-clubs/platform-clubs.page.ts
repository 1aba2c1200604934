import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-platform-clubs',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="clubs" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PlatformClubsPage {}
