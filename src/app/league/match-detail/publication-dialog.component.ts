import { Component, input } from '@angular/core';

import { noEligibleChannel } from '../../domain/match-workflow/publication-choice.topic';
import { ChannelChoiceComponent } from '../../shared/channel-choice.component';
import { DialogComponent } from '../../shared/dialog.component';
import type { MatchPublicationTopic } from './match-publication.topic';
import type { MatchSceneTopic } from './match-scene.topic';

@Component({
  selector: 'app-publication-dialog',
  imports: [ChannelChoiceComponent, DialogComponent],
  template: `
    @let texts = scene().uiText();
    @let saving = publication().publicationSaving();
    @let selected = publication().selectedPublicationChannelIds();
    <app-dialog
      [eyebrow]="texts.channelsEyebrow"
      [heading]="texts.publishMatchLabel"
      [closeLabel]="scene().sentences().close"
      [open]="publication().publicationModalOpen()"
      [locked]="saving"
      (closed)="publication().closePublicationModal()"
    >
      <ng-template>
        <p class="soft">{{ texts.publicationBody }}</p>
        <app-channel-choice
          [channels]="publication().publicationChannelOptions()"
          [failure]="publication().publicationChannelFailure()"
          [chosen]="selected"
          [none]="none"
          [disabled]="saving"
          (toggled)="publication().togglePublicationChannel($event)"
        />
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="publication().closePublicationModal()">
            {{ texts.cancelLabel }}
          </button>
          <button
            type="button"
            class="button"
            [disabled]="selected.size === 0"
            (click)="publication().publishMatchFromDetails()"
          >
            {{ saving ? texts.publishingLabel : texts.publishLabel }}
          </button>
        </div>
      </ng-template>
    </app-dialog>
  `,
})
export class PublicationDialogComponent {
  readonly scene = input.required<MatchSceneTopic>();
  readonly publication = input.required<MatchPublicationTopic>();

  protected readonly none = noEligibleChannel;
}
