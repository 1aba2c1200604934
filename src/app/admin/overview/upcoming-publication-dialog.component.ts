import { Component, computed, input } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { ChannelChoiceComponent } from '../../shared/channel-choice.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import type { OverviewMatchesTopic } from './overview-matches.topic';
import type { OverviewTexts } from './overview.texts';
import type { UpcomingPublicationTopic } from './upcoming-publication.topic';

/** Selects the channels in which an upcoming match is announced. */
@Component({
  selector: 'app-upcoming-publication-dialog',
  imports: [PhrasePipe, ChannelChoiceComponent, TranslatedDialogComponent],
  template: `
    @let topic = publication();
    @let publishing = topic.publishingMatch();
    <app-translated-dialog
      [eyebrow]="'Comunicação' | phrase"
      [heading]="'Publicar jogo' | phrase"
      [closeLabel]="'Fechar' | phrase"
      [open]="topic.publishMatch() !== null"
      [locked]="publishing"
      (closed)="topic.closePublishMatchModal()"
    >
      <ng-template>
        @if (match(); as shown) {
          <div>
            <p>
              <strong translate="no">{{ matches().itemOf(shown).playersLabel }}</strong>
            </p>
            <p class="soft">
              {{ matches().getMatchDivisionName(shown) }} · {{ matches().getMatchRoundName(shown) }} ·
              <span class="slot">{{ matches().slotOf(shown) }}</span>
            </p>
          </div>
        }
        <app-channel-choice
          [channels]="topic.publishChannelOptions()"
          [failure]="topic.publishChannelFailure()"
          [chosen]="topic.selectedPublishChannelIds()"
          [none]="texts().noChannel"
          [disabled]="publishing"
          (toggled)="topic.togglePublishChannel($event)"
        />
        @if (topic.publishError(); as error) {
          <p class="notice bad" role="alert">{{ error }}</p>
        }
        <div class="app-dialog-foot">
          @if (topic.publishChannelOptions()?.length) {
            <p class="count small" role="status">{{ texts().goesTo(topic.selectedPublishChannelIds().size) }}</p>
          }
          <button type="button" class="button quiet" (click)="topic.closePublishMatchModal()">Cancelar</button>
          <button type="button" class="button" (click)="topic.publishUpcomingMatch()">
            {{ publishing ? texts().publishing : ('Publicar' | phrase) }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    /* Moves the time of the match to the next line as a whole, instead of breaking inside it. */
    .slot {
      display: inline-block;
    }

    @media (width < 600px) {
      .count {
        flex: 1 0 100%;
      }
    }
  `,
})
export class UpcomingPublicationDialogComponent {
  readonly publication = input.required<UpcomingPublicationTopic>();
  readonly matches = input.required<OverviewMatchesTopic>();
  readonly texts = input.required<OverviewTexts>();

  protected readonly match = computed(() => this.publication().publishMatch());
}
