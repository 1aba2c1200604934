import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronBackOutline, chevronForwardOutline } from 'ionicons/icons';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { UnavailabilityTopic } from './unavailability.topic';

@Component({
  selector: 'app-unavailability-dialog',
  imports: [PhrasePipe, FeedbackLinesComponent, IonIcon, TranslatedDialogComponent],
  templateUrl: './unavailability-dialog.component.html',
  styleUrl: './unavailability-dialog.component.css',
})
export class UnavailabilityDialogComponent {
  protected readonly icons = { back: chevronBackOutline, on: chevronForwardOutline };
  readonly section = input.required<TrainingSectionTopic>();
  readonly unavailability = input.required<UnavailabilityTopic>();

  protected readonly weekdays = ['Seg', 'Ter', 'Qua', 'Qui', 'Sex', 'Sáb', 'Dom'] as const;
  protected readonly shown = computed(() => this.unavailability().coach());

  protected chooseKind({ target }: Event): void {
    this.unavailability().kind.set((target as HTMLSelectElement).value === 'vacation' ? 'vacation' : 'unavailable');
  }
}
