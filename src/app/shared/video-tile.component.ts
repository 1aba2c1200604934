import { Component, input, output } from '@angular/core';

import type { ClubYouTubeVideo } from '../core/data/media/club-youtube-video.record';

/** A video in a list. Slots: `corner` in the picture, `above` between picture and title, everything else below. */
@Component({
  selector: 'app-video-tile',
  template: `
    @let shown = video();
    <button type="button" (click)="opened.emit(shown)">
      <span class="picture">
        @if (shown.thumbnailUrl; as address) {
          <img [src]="address" alt="" loading="lazy" decoding="async" fetchpriority="low" />
        } @else {
          <span aria-hidden="true">▶</span>
        }
        <span class="corner"><ng-content select="[corner]" /></span>
      </span>
      <ng-content select="[above]" />
      <strong translate="no">{{ shown.title }}</strong>
      <ng-content />
    </button>
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      display: grid;
      align-content: start;
      gap: 2px;
      width: 100%;
      height: 100%;
      padding: 0;
      border: 0;
      background: transparent;
      text-align: left;
    }

    .picture {
      position: relative;
      display: grid;
      place-items: center;
      aspect-ratio: 16 / 9;
      margin-bottom: 6px;
      overflow: hidden;
      border-radius: var(--corner-control);
      background: linear-gradient(160deg, var(--primary-fill), var(--primary-end));
      color: var(--on-primary);
    }

    :host(.selected) .picture {
      outline: 3px solid var(--primary-line);
    }

    img {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    .corner {
      position: absolute;
      right: 8px;
      bottom: 8px;
    }

    strong {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
      font-weight: var(--weight-card);
      line-height: 1.3;
      overflow-wrap: anywhere;
    }
  `,
})
export class VideoTileComponent {
  readonly video = input.required<ClubYouTubeVideo>();
  readonly opened = output<ClubYouTubeVideo>();
}
