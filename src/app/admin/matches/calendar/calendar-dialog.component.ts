import { Component, computed, inject, input, output } from '@angular/core';

import { shortestMatch } from '../../../core/data/leagues/league-settings';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { StaticUiTranslationDirective } from '../../../i18n/static-ui/static-ui-translation.directive';
import { EarlierInputComponent } from '../../../shared/earlier-input.component';
import { ValueDirective } from '../../../shared/value.directive';
import { DialogComponent } from '../../../shared/dialog.component';
import { NumberComponent } from '../../../shared/number.component';
import { SwitchComponent } from '../../shared/switch.component';
import { WeekdaysComponent } from '../../shared/weekdays.component';
import { calendarTexts } from './calendar.texts';
import type { CalendarTopic } from './calendar.topic';
import { IssueListComponent } from './issue-list.component';

const switches = [
  { flag: 'keepDivisionSameSlot', name: 'Manter divisão no mesmo horário' },
  { flag: 'usePlayerAvailability', name: 'Usar disponibilidade dos jogadores' },
] as const;

/** Settings of the calendar, issues that prevent it, and progress. */
@Component({
  selector: 'app-calendar-dialog',
  imports: [
    ValueDirective,
    PhrasePipe,
    DialogComponent,
    EarlierInputComponent,
    IssueListComponent,
    NumberComponent,
    StaticUiTranslationDirective,
    SwitchComponent,
    WeekdaysComponent,
  ],
  templateUrl: './calendar-dialog.component.html',
  styleUrl: './calendar-dialog.component.css',
})
export class CalendarDialogComponent {
  protected readonly shortestMatch = shortestMatch;
  private readonly appLanguage = inject(AppLanguageService).language;

  readonly calendar = input.required<CalendarTopic>();
  readonly canOpen = input<(section: string) => boolean>(() => true);
  readonly sectionWanted = output<string>();

  protected readonly texts = computed(() => calendarTexts[this.appLanguage()]);
  protected readonly switches = switches;
}
