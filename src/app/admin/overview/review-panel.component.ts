import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { MatchStatus } from '../../core/data/matches/match.record';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { ShowAllComponent } from '../../shared/show-all.component';
import { MatchRowComponent } from '../shared/matches/match-row.component';
import { ResultBasisComponent } from '../shared/matches/result-basis.component';
import { TaskRowComponent } from '../shared/tasks/task-row.component';
import type { OpenSubstitutes } from './open-substitutes.topic';
import type { OverviewMatchesTopic } from './overview-matches.topic';
import type { OverviewTexts } from './overview.texts';

const tones: Readonly<Partial<Record<MatchStatus, 'good' | 'warn' | 'bad'>>> = {
  submitted: 'warn',
  conflict: 'bad',
  confirmed: 'good',
};

/** Results that need a decision, most of them with a single tap, and players who need a substitute. */
@Component({
  selector: 'app-review-panel',
  imports: [PhrasePipe, MatchRowComponent, ResultBasisComponent, RouterLink, ShowAllComponent, TaskRowComponent],
  templateUrl: './review-panel.component.html',
  styleUrl: './review-panel.component.css',
})
export class ReviewPanelComponent {
  readonly matches = input.required<OverviewMatchesTopic>();
  readonly substitutes = input.required<readonly OpenSubstitutes[]>();
  readonly loading = input.required<boolean>();
  readonly texts = input.required<OverviewTexts>();
  readonly canOpenMatches = input.required<boolean>();
  /** The number of open tasks that this list doesn't show. */
  readonly otherCount = input.required<number>();
  readonly matchesWanted = output();
  readonly othersWanted = output();

  protected readonly tones = tones;
}
