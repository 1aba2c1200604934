import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';

import { mediaSignal } from '../../../core/tools/media-signal';
import { ChannelTileComponent } from '../../../shared/channel-tile.component';
import { channelTile } from '../../../shared/channel-tile.rules';
import { DialogComponent } from '../../../shared/dialog.component';
import { PersonComponent } from '../../../shared/person.component';
import type { ChatsTopic } from '../chats.topic';
import { ChatPlayerAvatarService } from '../people/chat-player-avatar.service';
import {
  getChannelInfoBody,
  getChannelInfoParticipantsTitle,
  getChannelPermissionLabel,
  getChannelTypeLabel,
  isArchived,
} from './channel-labels.rules';

/** The details and members of the open channel: on a wide screen beside the conversation, otherwise over it. */
@Component({
  selector: 'app-channel-info',
  imports: [ChannelTileComponent, DialogComponent, NgTemplateOutlet, PersonComponent],
  host: { '(document:keydown.escape)': 'closeOnEscape()' },
  template: `
    @let texts = chats().scene.texts();
    @if (shown(); as channel) {
      @if (isPhone()) {
        <app-dialog
          [eyebrow]="texts.infoTitle"
          [heading]="channel.title"
          [closeLabel]="texts.close"
          [open]="true"
          (closed)="chats().info.closeChannelInfoPanel()"
        >
          <ng-template>
            <div class="head">
              <app-channel-tile [tile]="channel.tile" [size]="72" />
              <p class="small soft">{{ channel.body }}</p>
            </div>
            <ng-container [ngTemplateOutlet]="facts" />
          </ng-template>
        </app-dialog>
      } @else {
        <div class="backdrop" aria-hidden="true" (click)="chats().info.closeChannelInfoPanel()"></div>
        <aside [attr.aria-label]="texts.infoTitle">
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="texts.close"
            (click)="chats().info.closeChannelInfoPanel()"
          >
            <span aria-hidden="true">×</span>
          </button>
          <header>
            <app-channel-tile [tile]="channel.tile" [size]="72" />
            <p class="eyebrow">{{ texts.infoTitle }}</p>
            <h2 class="card-title">{{ channel.title }}</h2>
            <p class="small soft">{{ channel.body }}</p>
          </header>
          <ng-container [ngTemplateOutlet]="facts" />
        </aside>
      }
      <ng-template #facts>
        <section>
          <h3>{{ texts.infoStatusTitle }}</h3>
          <dl class="facts">
            <dt>{{ texts.infoType }}</dt>
            <dd>{{ channel.type }}</dd>
            <dt>{{ texts.infoPermission }}</dt>
            <dd>{{ channel.permission }}</dd>
            <dt>{{ texts.infoStatus }}</dt>
            <dd>
              <span class="pill" [class]="channel.isArchived ? 'plain' : 'good'">{{
                channel.isArchived ? texts.archived : texts.activeStatus
              }}</span>
            </dd>
          </dl>
        </section>
        @let former = chats().info.lastSeasonsChannels();
        @if (former.length > 0) {
          <section>
            <h3>{{ texts.lastSeason }}</h3>
            @for (one of former; track one.id) {
              <button type="button" class="button quiet" (click)="chats().selectChannel(one)">
                {{ chats().scene.titleOf(one) }}
              </button>
            }
          </section>
        }
        <section>
          <h3>
            {{ channel.participantsTitle }}
            <span class="small soft">{{ texts.participantCount(chats().info.participants().length) }}</span>
          </h3>
          <ul>
            @for (person of chats().info.participants(); track $index) {
              <li>
                <app-person
                  [name]="person.name"
                  [userId]="person.userId"
                  [initials]="person.initials"
                  [photoUrl]="person.avatarUrl"
                  (photoFailed)="avatars.markAvatarLoadFailed($event)"
                />
                {{ person.name }}
              </li>
            } @empty {
              <li class="soft">{{ texts.noParticipants }}</li>
            }
          </ul>
        </section>
      </ng-template>
    }
  `,
  styleUrl: './channel-info.component.css',
})
export class ChannelInfoComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly isPhone = mediaSignal('(width <= 820px)');
  protected readonly avatars = inject(ChatPlayerAvatarService);
  protected readonly shown = computed(() => {
    const { scene, selection } = this.chats();
    const channel = selection.activeChannel();
    const texts = scene.texts();
    return (
      channel && {
        tile: channelTile(channel),
        title: scene.titleOf(channel),
        body: getChannelInfoBody(channel, texts),
        type: getChannelTypeLabel(channel, texts),
        permission: getChannelPermissionLabel(channel, texts),
        participantsTitle: getChannelInfoParticipantsTitle(channel, texts),
        isArchived: isArchived(channel),
      }
    );
  });

  /** A dialog above the panel closes first. */
  protected closeOnEscape(): void {
    if (!document.querySelector('dialog[open]')) this.chats().info.closeChannelInfoPanel();
  }
}
