import { ChangeDetectionStrategy, Component } from '@angular/core';

import { PlainPageComponent } from '../../shared/plain-page.component';

@Component({
  selector: 'app-chats',
  imports: [PlainPageComponent],
  template: `<app-plain-page page="chats" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatsPage {}
