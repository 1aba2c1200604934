import { Component, computed, effect, input, linkedSignal, untracked } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent } from '../../shared/admin-section-tabs.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';
import type { WaitingWanted } from '../shared/admin-dashboard-context';
import { AdminChatChannelListComponent } from './channels/admin-channel-list.component';
import { channelListTopic } from './channels/channel-list.topic';
import { leagueRostersTopic } from './channels/league-rosters.topic';
import { chatSectionTopic } from './chat-section.topic';
import { channelAvatarTopic } from './detail/channel-avatar.topic';
import { AdminChatChannelDetailModalComponent } from './detail/channel-detail-modal.component';
import { channelDetailTopic } from './detail/channel-detail.topic';
import { channelEditTopic } from './detail/channel-edit.topic';
import { channelCreationTopic } from './form/channel-creation.topic';
import { AdminChatChannelFormComponent } from './form/channel-form.component';
import { ModerationPanelComponent } from './moderation/moderation-panel.component';
import { moderationTopic } from './moderation/moderation.topic';
import { AdminChatSettingsSectionComponent } from './settings/chat-settings-section.component';
import { chatSettingsTopic } from './settings/chat-settings.topic';
import { EmojiCardComponent } from './settings/emoji-card.component';

const panels = ['channels', 'settings', 'moderation'] as const;
type PanelTab = (typeof panels)[number];

/** The club's chat for its admins: channels, settings and reported messages. */
@Component({
  selector: 'app-admin-chat-section',
  imports: [
    PhrasePipe,
    AdminChatChannelDetailModalComponent,
    AdminChatChannelFormComponent,
    AdminChatChannelListComponent,
    AdminChatSettingsSectionComponent,
    AdminSectionTabsComponent,
    EmojiCardComponent,
    FeedbackLinesComponent,
    ModerationPanelComponent,
  ],
  templateUrl: './admin-chat-section.component.html',
  styleUrl: './admin-chat-section.component.css',
})
export class AdminChatSectionComponent {
  readonly waitingWanted = input<WaitingWanted>();

  protected readonly section = chatSectionTopic();
  private readonly rosters = leagueRostersTopic(this.section);
  protected readonly list = channelListTopic(this.section, this.rosters);
  protected readonly creation = channelCreationTopic(this.section, this.rosters);
  protected readonly details = channelDetailTopic(this.section, this.rosters);
  protected readonly avatar = channelAvatarTopic(this.section, this.details.shown);
  protected readonly editor = channelEditTopic(this.section, this.rosters, this.avatar);
  protected readonly settings = chatSettingsTopic(this.section);
  protected readonly moderation = moderationTopic(this.section);

  protected readonly panel = linkedSignal<WaitingWanted | undefined, PanelTab>({
    source: this.waitingWanted,
    computation: (wanted, previous) => (wanted ? 'moderation' : (previous?.value ?? 'channels')),
  });
  protected readonly heading = computed(() => {
    const { title, panels: names } = this.section.texts();
    return this.panel() === 'channels' ? title : names[this.panel()];
  });
  protected readonly panelTabs = computed(() =>
    panels.map((id) => ({
      id,
      label: this.section.texts().panels[id],
      count: id === 'moderation' ? this.moderation.openReportCount() : undefined,
      waiting: true,
    })),
  );

  constructor() {
    effect(() => {
      if (this.waitingWanted()) void untracked(this.moderation.loadAdminChatModerationLogs);
    });
  }

  protected selectAdminChatPanelTabFromTabs(id: string): void {
    const panel = panels.find((known) => known === id);
    if (!panel) return;
    this.panel.set(panel);
    this.creation.close();
    this.moderation.closeAdminChatModerationDetail();
    if (panel === 'moderation') void this.moderation.loadAdminChatModerationLogs();
    this.section.clearAdminChatFeedback();
  }
}
