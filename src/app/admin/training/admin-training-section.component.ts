import { ChangeDetectionStrategy, Component } from '@angular/core';

import { SectionToComeComponent } from '../shared/section-to-come.component';

@Component({
  selector: 'app-admin-training-section',
  imports: [SectionToComeComponent],
  template: `<app-section-to-come />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AdminTrainingSectionComponent {}
