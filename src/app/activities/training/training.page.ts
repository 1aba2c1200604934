import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-training',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="training" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrainingPage {}
