import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-broadcasts',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="broadcasts" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BroadcastsPage {}
