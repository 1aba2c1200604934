import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-league',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Liga" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeaguePage {}
