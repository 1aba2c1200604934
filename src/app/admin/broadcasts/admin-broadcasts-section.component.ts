import { Component, computed, signal } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent, type AdminSectionTab } from '../../shared/admin-section-tabs.component';
import { BulkPublicationDialogComponent } from './bulk-publication-dialog.component';
import { videoChannelFormTopic } from './video-channel-form.topic';
import { ChannelTabComponent } from './channel-tab.component';
import { clubLibraryTopic } from './club-library.topic';
import { LibraryTabComponent } from './library-tab.component';
import { LiveTabComponent } from './live-tab.component';
import { VideoEditorDialogComponent } from './video-editor-dialog.component';
import { videoEditorTopic } from './video-editor.topic';
import { videoLibraryTopic } from './video-library.topic';
import { ListLoadingComponent } from '../shared/list-loading.component';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { FeedbackLinesComponent } from '../../shared/feedback-lines.component';

const tabIds = ['channel', 'live', 'library'] as const;

/** The club's video channel: its import, what players see, and where videos belong in the competition. */
@Component({
  selector: 'app-admin-broadcasts-section',
  imports: [
    PhrasePipe,
    AdminSectionTabsComponent,
    BulkPublicationDialogComponent,
    ChannelTabComponent,
    FeedbackLinesComponent,
    LibraryTabComponent,
    ListLoadingComponent,
    LiveTabComponent,
    LoadFailedComponent,
    VideoEditorDialogComponent,
  ],
  template: `
    <app-admin-section-tabs
      [ariaLabel]="'Transmissões e vídeos' | phrase"
      [tabs]="tabs()"
      [selectedTab]="selectedTab()"
      (selectedTabChange)="selectTab($event)"
    />
    <app-feedback-lines [message]="library.message()" [error]="library.error()" />
    @if (!library.selectedClub()) {
      <section class="card state">
        <h2 class="card-title">Seleciona primeiro um clube</h2>
      </section>
    } @else if (!isKnown() && !failure()) {
      <section class="card"><app-list-loading [label]="'A carregar a biblioteca…' | phrase" [rows]="5" /></section>
    } @else if (failure(); as reason) {
      <section class="card">
        <app-load-failed [reason]="reason" (retried)="library.readAgain()" />
      </section>
    }
    @if (library.selectedClub() && isKnown()) {
      @switch (selectedTab()) {
        @case ('channel') {
          <app-channel-tab [library]="library" [form]="channelForm" />
        }
        @case ('live') {
          <app-live-tab [library]="library" (opened)="editor.openVideoEditor($event)" />
        }
        @case ('library') {
          <app-library-tab
            [library]="library"
            [videos]="videos"
            [form]="channelForm"
            (channelWanted)="selectTab('channel')"
            (opened)="editor.openVideoEditor($event)"
          />
        }
      }
    }
    <app-bulk-publication-dialog [videos]="videos" [library]="library" />
    <app-video-editor-dialog [editor]="editor" [library]="library" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--card-gap);
    }
  `,
})
export class AdminBroadcastsSectionComponent {
  protected readonly library = clubLibraryTopic();
  protected readonly channelForm = videoChannelFormTopic(this.library);
  protected readonly videos = videoLibraryTopic(this.library);
  protected readonly editor = videoEditorTopic(this.library);

  private readonly openTab = signal<(typeof tabIds)[number]>('channel');
  readonly selectedTab = this.openTab.asReadonly();
  readonly tabs = computed((): readonly AdminSectionTab[] => {
    const { tabs } = this.library.texts();
    const counted = this.library.isKnown('videos');
    const onAir = this.library.liveVideos().length + this.library.upcomingVideos().length;
    return [
      { id: 'channel', label: tabs.channel },
      { id: 'live', label: tabs.live, count: onAir, counted },
      { id: 'library', label: tabs.library, count: this.library.allVideos().length, counted },
    ];
  });

  protected readonly failure = computed(() =>
    this.library.loadState() === 'loading' ? null : this.library.loadError(),
  );
  protected readonly isKnown = computed(() =>
    this.library.isKnown(this.selectedTab() === 'channel' ? 'channel' : 'videos'),
  );

  selectTab(id: string): void {
    const tab = tabIds.find((known) => known === id);
    if (!tab) return;
    this.openTab.set(tab);
    this.library.showResult();
  }
}
