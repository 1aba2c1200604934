import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import type { ClubLibraryTopic } from './club-library.topic';

/** What is on air now, and what will be. */
@Component({
  selector: 'app-live-tab',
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
            <button type="button" class="video" (click)="opened.emit(video)">
              <span class="thumbnail">
                @if (video.thumbnailUrl; as address) {
                  <img [src]="address" alt="" loading="lazy" decoding="async" />
                }
                @if (video.broadcastState === 'live') {
                  <span class="pill bad">● EM DIRETO</span>
                } @else {
                  <span class="pill warn">AGENDADO</span>
                }
              </span>
              <span class="small soft">{{ library().getDivisionName(video) }} {{ library().getRoundName(video) }}</span>
              <strong translate="no">{{ video.title }}</strong>
              <span class="small soft numbers">{{ library().formatDate(video) }}</span>
            </button>
          </li>
        }
      </ul>
    } @else {
      <div class="state">
        <span class="emoji" aria-hidden="true">🔴</span>
        <h3 class="card-title">Sem transmissões agendadas</h3>
        <p>Quando o canal criar um direto, ele aparecerá aqui após a sincronização.</p>
      </div>
    }
  `,
  styleUrl: './video-grid.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LiveTabComponent {
  readonly library = input.required<ClubLibraryTopic>();
  readonly opened = output<ClubYouTubeVideo>();
  protected readonly videos = computed(() => [...this.library().liveVideos(), ...this.library().upcomingVideos()]);
}
