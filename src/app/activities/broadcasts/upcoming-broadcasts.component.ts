import { Component, input, output } from '@angular/core';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import type { BroadcastsTopic } from './broadcasts.topic';

/** Upcoming broadcasts in a horizontal list. The last visible card is cut off, to suggest scrolling. */
@Component({
  selector: 'app-upcoming-broadcasts',
  template: `
    @let texts = broadcasts().texts();
    <div class="head">
      <p class="eyebrow"><span class="dot" aria-hidden="true">●</span> {{ texts.schedule }}</p>
      <h2 class="card-title">{{ texts.upcomingBroadcasts }}</h2>
    </div>
    <ul>
      @for (video of broadcasts().upcomingVideos(); track video.id) {
        <li>
          <button type="button" class="card" (click)="opened.emit(video)">
            <span class="next small">{{ texts.nextLive }}</span>
            <strong>{{ video.title }}</strong>
            <span class="small soft numbers">{{ broadcasts().formatDate(video) }}</span>
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-3);
    }

    .dot {
      color: var(--bad);
    }

    ul {
      display: flex;
      gap: var(--space-3);
      overflow-x: auto;
      margin: 0 calc(-1 * var(--page-side));
      padding: 2px var(--page-side) var(--space-3);
      scrollbar-width: none;
      mask-image: linear-gradient(to left, transparent, #000 var(--page-side));
    }

    li {
      flex: none;
      width: min(240px, 70vw);
    }

    .card {
      align-content: start;
      gap: 2px;
      width: 100%;
      height: 100%;
      padding: var(--space-3) 14px;
      border: 0;
      text-align: left;
      overflow-wrap: anywhere;
    }

    .next {
      color: var(--warn);
      font-weight: var(--weight-strong);
    }

    strong {
      font-weight: var(--weight-card);
    }
  `,
})
export class UpcomingBroadcastsComponent {
  readonly broadcasts = input.required<BroadcastsTopic>();
  readonly opened = output<ClubYouTubeVideo>();
}
