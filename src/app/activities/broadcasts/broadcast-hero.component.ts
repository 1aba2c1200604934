import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { play } from 'ionicons/icons';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import type { BroadcastsTexts } from './broadcasts.texts';

/** The featured video at the top of the page. */
@Component({
  selector: 'app-broadcast-hero',
  imports: [IonIcon],
  host: { class: 'card', '[class.live]': "video().broadcastState === 'live'" },
  template: `
    @let shown = video();
    <button
      type="button"
      class="media"
      [attr.aria-label]="texts().playVideo + ' ' + shown.title"
      (click)="opened.emit()"
    >
      @if (shown.thumbnailUrl; as address) {
        <img [src]="address" alt="" decoding="async" fetchpriority="high" />
      }
      <span class="play" aria-hidden="true"><ion-icon [icon]="playIcon" /></span>
    </button>
    <span class="badge" [class]="shown.broadcastState">{{ label() }}</span>
    <div class="words">
      <p class="line">
        <span class="eyebrow">{{ texts().featured }}</span>
        <span class="small soft">{{ context() }}</span>
      </p>
      <h2>{{ shown.title }}</h2>
      <button type="button" class="button wide" (click)="opened.emit()">
        {{ texts().viewBroadcast }} <span aria-hidden="true">›</span>
      </button>
    </div>
  `,
  styleUrl: './broadcast-hero.component.css',
})
export class BroadcastHeroComponent {
  readonly video = input.required<ClubYouTubeVideo>();
  readonly label = input.required<string>();
  readonly context = input.required<string>();
  readonly texts = input.required<BroadcastsTexts>();
  readonly opened = output();
  protected readonly playIcon = play;
}
