import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { linkOutline, logoYoutube } from 'ionicons/icons';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { LogoComponent } from '../../shared/logo.component';
import { ValueDirective } from '../../shared/value.directive';
import { DiscardEditsComponent } from '../shared/discard-edits.component';
import { SwitchComponent } from '../shared/switch.component';
import type { VideoChannelFormTopic } from './video-channel-form.topic';
import type { ClubLibraryTopic } from './club-library.topic';

/** Links the club's public channel, and shows its state. */
@Component({
  selector: 'app-channel-tab',
  imports: [DiscardEditsComponent, PhrasePipe, IonIcon, LogoComponent, SwitchComponent, ValueDirective],
  templateUrl: './channel-tab.component.html',
  styleUrl: './channel-tab.component.css',
})
export class ChannelTabComponent {
  readonly library = input.required<ClubLibraryTopic>();
  readonly form = input.required<VideoChannelFormTopic>();

  protected readonly linkIcon = linkOutline;
  protected readonly channelIcon = logoYoutube;

  /** URL for the link to the channel. Undefined if the admin entered only the channel's handle. */
  protected readonly address = computed(() => {
    const source = this.library().channel()?.sourceUrl ?? '';
    return /^https?:\/\//i.test(source) ? source : undefined;
  });
}
