import { Component, computed, input, output } from '@angular/core';

import type { SeasonPhase } from '../../../core/names/season-phase.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { CalendarTopic } from './calendar.topic';
import { IssueListComponent } from './issue-list.component';

const lastStep = {
  eyebrow: 'Último passo',
  title: 'Plantéis confirmados · falta iniciar o calendário',
  body: 'Revê as datas e gera os jogos para colocar a época em curso.',
  action: 'Concluir início da época',
} as const;
const notYet = {
  eyebrow: 'Calendarização',
  title: 'Calendário da liga ainda não iniciado',
  body: 'Confirma os plantéis e revê as datas antes de gerar os jogos da época.',
  action: 'Rever e iniciar calendário',
} as const;
const issuesShown = 4;

/** Offers to start the season, and shows what prevents it. */
@Component({
  selector: 'app-calendar-start-card',
  imports: [PhrasePipe, IssueListComponent],
  host: { id: 'calendar-start-card' },
  template: `
    <section class="card" aria-labelledby="calendar-start-title">
      <div>
        <p class="eyebrow">{{ texts().eyebrow | phrase }}</p>
        <h2 class="card-title" id="calendar-start-title">{{ texts().title | phrase }}</h2>
        <p class="soft">{{ texts().body | phrase }}</p>
      </div>
      @if (issues().length > 0) {
        <app-issue-list
          class="notice warn"
          [issues]="issues()"
          [canOpen]="canOpen()"
          (sectionWanted)="sectionWanted.emit($event)"
        />
      }
      <button
        type="button"
        class="button"
        [disabled]="issues().length > 0"
        (click)="calendar().openCalendarInitializationModal()"
      >
        {{ texts().action | phrase }}
      </button>
      @if (calendar().calendarInitializationError(); as error) {
        <p class="notice bad" role="alert">{{ error }}</p>
      }
    </section>
  `,
  styles: `
    .button {
      justify-self: start;
    }

    @media (width < 600px) {
      .button {
        justify-self: stretch;
      }
    }
  `,
})
export class CalendarStartCardComponent {
  readonly calendar = input.required<CalendarTopic>();
  readonly phase = input.required<SeasonPhase>();
  readonly canOpen = input<(section: string) => boolean>(() => true);
  readonly sectionWanted = output<string>();

  protected readonly texts = computed(() => (this.phase() === 'roster_confirmed' ? lastStep : notYet));
  protected readonly issues = computed(() => this.calendar().calendarInitializationIssues().slice(0, issuesShown));
}
