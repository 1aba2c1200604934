import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { filmOutline, syncOutline } from 'ionicons/icons';

import type { ClubYouTubeVideo } from '../../core/data/media/club-youtube-video.record';
import { formatDuration } from '../../domain/media/video-library.rules';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent, type AdminSectionTab } from '../../shared/admin-section-tabs.component';
import { VideoTileComponent } from '../../shared/video-tile.component';
import { ShowAllComponent } from '../../shared/show-all.component';
import type { VideoChannelFormTopic } from './video-channel-form.topic';
import type { ClubLibraryTopic } from './club-library.topic';
import { libraryFilters, type VideoLibraryTopic } from './video-library.topic';

/** All imported videos by visibility. Several can be published at once. */
@Component({
  selector: 'app-library-tab',
  imports: [PhrasePipe, AdminSectionTabsComponent, IonIcon, ShowAllComponent, VideoTileComponent],
  host: { class: 'card' },
  templateUrl: './library-tab.component.html',
  styleUrl: './video-grid.css',
})
export class LibraryTabComponent {
  readonly library = input.required<ClubLibraryTopic>();
  readonly videos = input.required<VideoLibraryTopic>();
  readonly form = input.required<VideoChannelFormTopic>();
  readonly opened = output<ClubYouTubeVideo>();
  readonly channelWanted = output();

  protected readonly filmIcon = filmOutline;
  protected readonly syncIcon = syncOutline;
  protected readonly formatDuration = formatDuration;
  protected readonly visibilityTones = { draft: 'plain', published: 'good', archived: 'warn' } as const;
  protected readonly libraryTabs = computed((): readonly AdminSectionTab[] =>
    libraryFilters.map((id) => ({
      id,
      label: this.library().texts().filters[id],
      count: id === 'all' ? this.library().allVideos().length : this.library().countVisibility(id),
    })),
  );
}
