import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-home',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Home" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HomePage {}
