import { Component, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { LeagueTopbarComponent } from '../../shared/league-topbar/league-topbar.component';
import { BroadcastHeroComponent } from './broadcast-hero.component';
import { broadcastsTopic } from './broadcasts.topic';
import { UpcomingBroadcastsComponent } from './upcoming-broadcasts.component';
import { VideoLibraryComponent } from './video-library.component';
import { VideoPlayerComponent } from './video-player.component';

/** The club's live, upcoming and recorded matches. */
@Component({
  selector: 'app-broadcasts',
  imports: [
    BroadcastHeroComponent,
    IonContent,
    LeagueTopbarComponent,
    LoadFailedComponent,
    SlowLineComponent,
    RouterLink,
    UpcomingBroadcastsComponent,
    VideoLibraryComponent,
    VideoPlayerComponent,
  ],
  templateUrl: './broadcasts.page.html',
  styleUrl: './broadcasts.page.css',
})
export class BroadcastsPage {
  protected readonly broadcasts = broadcastsTopic();
  private readonly openedVideo = signal<ClubYouTubeVideo | null>(null);
  /** The video as it was when opened: later changes must not interrupt the playback. */
  readonly selectedVideo = this.openedVideo.asReadonly();

  ionViewWillEnter(): void {
    this.broadcasts.ensureSubscription();
  }

  openVideo(video: ClubYouTubeVideo): void {
    this.openedVideo.set(video);
  }

  closeVideo(): void {
    this.openedVideo.set(null);
  }
}
