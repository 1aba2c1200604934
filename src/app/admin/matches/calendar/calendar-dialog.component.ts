import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';

import { AppLanguageService } from '../../../core/language/app-language.service';
import { StaticUiTranslationDirective } from '../../../i18n/static-ui/static-ui-translation.directive';
import { translateStaticUiText } from '../../../i18n/static-ui/translate';
import { DialogComponent } from '../../../shared/dialog.component';
import type { CalendarTopic } from './calendar.topic';
import { IssueListComponent } from './issue-list.component';

/** The week as people begin it, with the database's numbers. */
const weekdays = [
  { day: 1, name: 'Seg' },
  { day: 2, name: 'Ter' },
  { day: 3, name: 'Qua' },
  { day: 4, name: 'Qui' },
  { day: 5, name: 'Sex' },
  { day: 6, name: 'Sáb' },
  { day: 0, name: 'Dom' },
];

const switches = [
  { flag: 'keepDivisionSameSlot', name: 'Manter divisão na mesma slot' },
  { flag: 'usePlayerAvailability', name: 'Usar disponibilidade dos jogadores' },
] as const;

/** How the calendar is to be made, what is in its way, and how far it has come. */
@Component({
  selector: 'app-calendar-dialog',
  imports: [DialogComponent, IssueListComponent, StaticUiTranslationDirective],
  templateUrl: './calendar-dialog.component.html',
  styleUrl: './calendar-dialog.component.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarDialogComponent {
  private readonly appLanguage = inject(AppLanguageService).language;

  readonly calendar = input.required<CalendarTopic>();
  readonly sectionWanted = output<string>();

  protected readonly phrase = (text: string) => translateStaticUiText(text, this.appLanguage()) ?? text;
  protected readonly weekdays = weekdays;
  protected readonly switches = switches;
}
