import { Component, computed, input, output } from '@angular/core';

import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../i18n/static-ui/phrases';
import { LogoComponent } from '../../shared/logo.component';
import { getHealthGaugeStyle, getHealthToneLabel, type HealthReport, type HealthTone } from './league-health.rules';
import type { LeagueHealthCard } from './league-health.topic';
import type { OverviewTexts } from './overview.texts';

export type QueueFilter = 'conflict' | 'overdue' | 'pending';

const pillOf: Record<HealthTone, string> = { success: 'good', neutral: 'plain', warning: 'warn', danger: 'bad' };

/** The health of one league. A click on the card selects the league, and a click on a count opens its matches. */
@Component({
  selector: 'app-health-card',
  imports: [PhrasePipe, LogoComponent],
  host: { class: 'card', '[class.selected]': 'selected()' },
  templateUrl: './health-card.component.html',
  styleUrl: './health-card.component.css',
})
export class HealthCardComponent {
  readonly card = input.required<LeagueHealthCard>();
  readonly selected = input.required<boolean>();
  readonly texts = input.required<OverviewTexts>();
  /** Whether the user may open the counted matches. */
  readonly hasQueue = input(true);
  readonly chosen = output();
  readonly queueWanted = output<QueueFilter>();

  protected readonly pillOf = pillOf;
  protected readonly gauge = computed(() => getHealthGaugeStyle(this.card()));
  protected readonly toneLabel = computed(() => getHealthToneLabel(this.card()));
  protected readonly counts = computed(
    (): readonly { filter: QueueFilter; label: FixedText; number: number; tone: string }[] => {
      const { conflictCount, overdueCount, submittedCount } = this.card();
      return [
        { filter: 'conflict', label: 'Conflitos', number: conflictCount, tone: 'bad' },
        { filter: 'overdue', label: 'Atrasos', number: overdueCount, tone: 'warn' },
        { filter: 'pending', label: 'Submeter', number: submittedCount, tone: 'good' },
      ];
    },
  );

  protected valueOf({ value }: HealthReport): string {
    return value ?? this.texts().notStarted;
  }
}
