import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForwardOutline } from 'ionicons/icons';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent, type AdminSectionTab } from '../../../shared/admin-section-tabs.component';
import { ChannelTileComponent } from '../../../shared/channel-tile.component';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { ListEndComponent } from '../../shared/growing-list';
import { ListLoadingComponent } from '../../shared/list-loading.component';
import { ShowAllComponent } from '../../../shared/show-all.component';
import type { AdminChatChannelSection } from './channel-sections.rules';

/** The channels as rows. All actions are in a channel's details. */
@Component({
  selector: 'app-admin-chat-channel-list',
  imports: [
    PhrasePipe,
    AdminSectionTabsComponent,
    ChannelTileComponent,
    IonIcon,
    ListEndComponent,
    ListLoadingComponent,
    LoadFailedComponent,
    ShowAllComponent,
  ],
  templateUrl: './admin-channel-list.component.html',
  styleUrl: './admin-channel-list.component.css',
})
export class AdminChatChannelListComponent {
  protected readonly onIcon = chevronForwardOutline;
  readonly tabs = input<readonly AdminSectionTab[]>([]);
  readonly selectedFilter = input('all');
  readonly sections = input<readonly AdminChatChannelSection[]>([]);
  /** True until the channels are known. */
  readonly loading = input(false);
  /** Why some channels may be missing. */
  readonly failure = input<string>();
  /** Whether more rows load when the user reaches the last one. */
  readonly hasMore = input(false);
  readonly detailsLabel = input('');
  readonly emptyTitle = input('');
  readonly emptyBody = input('');
  readonly filterChanged = output<string>();
  readonly detailsRequested = output<string>();
  readonly moreRequested = output();
  readonly retried = output();

  protected readonly rowCount = computed(() => this.sections().reduce((sum, { items }) => sum + items.length, 0));
}
