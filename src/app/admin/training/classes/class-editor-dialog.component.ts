import { Component, input } from '@angular/core';

import { mapIsoWeekday } from '../../../core/data/training/training-coach.record';
import type { TrainingLevel } from '../../../core/data/training/training-group.record';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { FeedbackLinesComponent } from '../../../shared/feedback-lines.component';
import { NumberComponent } from '../../../shared/number.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { ClassEditorTopic } from './class-editor.topic';
import { durations, levels, weekdays } from './class-plan-fields';

@Component({
  selector: 'app-class-editor-dialog',
  imports: [
    PhrasePipe,
    EarlierInputComponent,
    FeedbackLinesComponent,
    NumberComponent,
    TranslatedDialogComponent,
    ValueDirective,
  ],
  templateUrl: './class-editor-dialog.component.html',
  styleUrl: './class-form.css',
})
export class ClassEditorDialogComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly editor = input.required<ClassEditorTopic>();

  protected readonly durations = durations;
  protected readonly levels = levels;
  protected readonly weekdays = weekdays;
  protected readonly toWeekday = (value: string) => mapIsoWeekday(Number(value));
  protected readonly toLevel = (value: string): TrainingLevel =>
    levels.find((level) => level.value === value)?.value ?? 'all';
}
