import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { radioOutline } from 'ionicons/icons';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { VideoTileComponent } from '../../shared/video-tile.component';
import type { ClubLibraryTopic } from './club-library.topic';

/** Live and upcoming broadcasts. */
@Component({
  selector: 'app-live-tab',
  imports: [PhrasePipe, IonIcon, VideoTileComponent],
  host: { class: 'card' },
  template: `
    <header>
      <p class="eyebrow">Agora</p>
      <h2 class="card-title">Diretos e transmissões agendadas</h2>
    </header>
    @if (videos().length > 0) {
      <ul class="video-grid">
        @for (video of videos(); track video.id) {
          <li>
            <app-video-tile [video]="video" (opened)="opened.emit($event)">
              @let live = video.broadcastState === 'live';
              <span corner class="pill" [class]="live ? 'bad' : 'warn'">{{
                (live ? '● EM DIRETO' : 'AGENDADO') | phrase
              }}</span>
              <span above class="small soft">
                {{ library().getDivisionName(video) }} {{ library().getRoundName(video) }}
              </span>
              <span class="small soft numbers">{{ library().formatDate(video) }}</span>
            </app-video-tile>
          </li>
        }
      </ul>
    } @else {
      <div class="state">
        <ion-icon [icon]="liveIcon" aria-hidden="true" />
        <h3 class="card-title">Sem transmissões agendadas</h3>
        <p>Quando o canal criar um direto, ele aparecerá aqui após a sincronização.</p>
      </div>
    }
  `,
  styleUrl: './video-grid.css',
})
export class LiveTabComponent {
  readonly library = input.required<ClubLibraryTopic>();
  readonly opened = output<ClubYouTubeVideo>();
  protected readonly liveIcon = radioOutline;
  protected readonly videos = computed(() => [...this.library().liveVideos(), ...this.library().upcomingVideos()]);
}
