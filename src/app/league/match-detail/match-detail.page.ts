import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-match-detail',
  imports: [PlainPageComponent],
  template: `<app-plain-page heading="Jogo" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MatchDetailPage {}
