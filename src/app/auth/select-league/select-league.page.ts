import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-select-league',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Escolher liga" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SelectLeaguePage {}
