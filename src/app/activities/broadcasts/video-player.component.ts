import { Component, computed, inject, input, output } from '@angular/core';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';
import { Capacitor } from '@capacitor/core';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { videoFrameAddress } from '../../domain/media/club-media.rules';
import { DialogComponent } from '../../shared/dialog.component';
import type { BroadcastsTopic } from './broadcasts.topic';

/** Plays a video in the app, or links to it. */
@Component({
  selector: 'app-video-player',
  imports: [DialogComponent],
  template: `
    @let texts = broadcasts().texts();
    <app-dialog
      [wide]="true"
      [eyebrow]="video() ? broadcasts().getVideoContext(video()!) : ''"
      [heading]="video()?.title ?? ''"
      [closeLabel]="texts.close"
      [open]="video() !== null"
      (closed)="closed.emit()"
    >
      <ng-template>
        @if (video(); as current) {
          <div class="screen">
            @if (frameAddress(); as address) {
              <iframe
                [src]="address"
                [title]="current.title"
                allow="accelerometer; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share"
                referrerpolicy="strict-origin-when-cross-origin"
                allowfullscreen
              ></iframe>
            } @else {
              <span class="mark" aria-hidden="true">▶</span>
              <p>{{ texts.youtubeOnly }}</p>
            }
          </div>
          <footer>
            <span class="soft numbers">{{ broadcasts().formatDate(current) }}</span>
            <a class="button quiet small" [href]="current.youtubeUrl" target="_blank" rel="noopener">
              {{ texts.openYoutube }}
            </a>
          </footer>
        }
      </ng-template>
    </app-dialog>
  `,
  styles: `
    .screen {
      display: grid;
      place-content: center;
      justify-items: center;
      gap: var(--space-2);
      aspect-ratio: 16 / 9;
      overflow: hidden;
      border-radius: var(--corner-control);
      background: var(--ink);
      color: var(--surface);
      text-align: center;
    }

    iframe {
      width: 100%;
      height: 100%;
      border: 0;
    }

    .screen:has(iframe) {
      place-content: stretch;
      justify-items: stretch;
    }

    .mark {
      font-size: 36px;
    }

    footer {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-2) var(--space-3);
    }
  `,
})
export class VideoPlayerComponent {
  readonly video = input.required<ClubYouTubeVideo | null>();
  readonly broadcasts = input.required<BroadcastsTopic>();
  readonly closed = output();
  private readonly sanitizer = inject(DomSanitizer);

  protected readonly frameAddress = computed((): SafeResourceUrl | undefined => {
    const video = this.video();
    const address = video && videoFrameAddress(video, Capacitor.getPlatform());
    return address ? this.sanitizer.bypassSecurityTrustResourceUrl(address) : undefined;
  });
}
