import { Component, computed, input } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import { noEligibleChannel } from '../../../domain/match-workflow/publication-choice.topic';
import { ChannelChoiceComponent } from '../../../shared/channel-choice.component';
import { DialogComponent } from '../../../shared/dialog.component';
import { communicationTexts } from './communication.texts';
import type { ChannelPublicationTopic } from './channel-publication.topic';

/** Selects the channels in which a match is announced. */
@Component({
  selector: 'app-channel-publication-dialog',
  imports: [ChannelChoiceComponent, DialogComponent],
  template: `
    @let topic = publication();
    @let saving = topic.matchPublicationSaving();
    <app-dialog
      [eyebrow]="texts().communicationPublishModalEyebrow"
      [heading]="texts().communicationPublishConfirmTitle"
      [closeLabel]="texts().communicationPublishCancelLabel"
      [open]="topic.matchPublicationTarget() !== undefined"
      [locked]="saving"
      (closed)="topic.closeMatchPublicationModal()"
    >
      <ng-template>
        <div>
          <p>
            <strong>{{ topic.matchPublicationTarget()?.playersLabel }}</strong>
          </p>
          <p class="soft">{{ texts().communicationPublishModalBody }}</p>
        </div>
        <app-channel-choice
          [channels]="topic.matchPublicationChannelOptions()"
          [failure]="topic.matchPublicationChannelFailure()"
          [chosen]="topic.selectedMatchPublicationChannelIds()"
          [none]="none"
          [disabled]="saving"
          (toggled)="topic.toggleMatchPublicationChannel($event)"
        />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="topic.closeMatchPublicationModal()">
            {{ texts().communicationPublishCancelLabel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="topic.selectedMatchPublicationChannelIds().size === 0"
            (click)="topic.confirmMatchPublication()"
          >
            {{ saving ? texts().communicationPublishingLabel : texts().communicationPublishLabel }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
})
export class ChannelPublicationDialogComponent {
  readonly publication = input.required<ChannelPublicationTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly none = noEligibleChannel;
  protected readonly texts = computed(() => communicationTexts[this.language()]);
}
