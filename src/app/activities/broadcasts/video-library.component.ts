import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDown, tvOutline } from 'ionicons/icons';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { formatDuration } from '../../domain/media/video-library.rules';
import { ShowAllComponent } from '../../shared/show-all.component';
import { VideoTileComponent } from '../../shared/video-tile.component';
import type { BroadcastsTopic } from './broadcasts.topic';

/** Recordings, grouped by division and round. */
@Component({
  selector: 'app-video-library',
  imports: [IonIcon, ShowAllComponent, VideoTileComponent],
  template: `
    @let texts = broadcasts().texts();
    <div class="head">
      <div>
        <p class="eyebrow"><ion-icon [icon]="tvIcon" aria-hidden="true" /> {{ texts.library }}</p>
        <h2 class="card-title">{{ texts.replayMatches }}</h2>
      </div>
      <span class="soft numbers">{{ texts.videoCount(broadcasts().libraryVideos().length) }}</span>
    </div>
    @for (group of broadcasts().divisionGroups(); track group.id) {
      @let collapsed = broadcasts().isDivisionCollapsed(group.id);
      <section class="card" [class.collapsed]="collapsed">
        <button
          type="button"
          class="toggle"
          [attr.aria-expanded]="!collapsed"
          (click)="broadcasts().toggleDivision(group.id)"
        >
          <span>
            <span class="eyebrow">{{ texts.division }}</span>
            <strong>{{ group.name }}</strong>
          </span>
          <span class="soft numbers">{{ texts.sectionCount(group.rounds.length) }}</span>
          <ion-icon [icon]="chevronIcon" aria-hidden="true" />
        </button>
        @if (!collapsed) {
          <div class="rounds">
            @for (round of group.rounds; track round.id) {
              <div class="round">
                <div class="round-head">
                  <h3>{{ round.name }}</h3>
                  <span class="small soft numbers">{{ texts.videoCount(round.videos.length) }}</span>
                </div>
                <ul>
                  @for (video of round.videos; track video.id) {
                    <li>
                      <app-video-tile [video]="video" (opened)="opened.emit($event)">
                        @if (formatDuration(video.durationSeconds); as duration) {
                          <span corner class="duration numbers">{{ duration }}</span>
                        }
                        <span class="small soft numbers">{{ broadcasts().formatDate(video) }}</span>
                      </app-video-tile>
                    </li>
                  }
                </ul>
              </div>
            }
            <app-show-all [count]="group.rounds.length" [all]="texts.allRounds" />
          </div>
        }
      </section>
    } @empty {
      <section class="card state">
        <span class="emoji" aria-hidden="true">🎬</span>
        <h3>{{ texts.emptyLibraryTitle }}</h3>
        <p>{{ texts.emptyLibraryBody }}</p>
      </section>
    }
  `,
  styleUrl: './video-library.component.css',
})
export class VideoLibraryComponent {
  readonly broadcasts = input.required<BroadcastsTopic>();
  readonly opened = output<ClubYouTubeVideo>();

  protected readonly tvIcon = tvOutline;
  protected readonly chevronIcon = chevronDown;
  protected readonly formatDuration = formatDuration;
}
