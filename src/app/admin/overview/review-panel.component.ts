import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { MatchStatus } from '../../core/data/matches/match.record';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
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

/** Matches that need a substitute, and results that need a decision. Most of them need a single tap. */
@Component({
  selector: 'app-review-panel',
  imports: [PhrasePipe, MatchRowComponent, ResultBasisComponent, RouterLink, TaskRowComponent],
  templateUrl: './review-panel.component.html',
  styleUrl: './review-panel.component.css',
})
export class ReviewPanelComponent {
  readonly matches = input.required<OverviewMatchesTopic>();
  readonly substitutes = input.required<OpenSubstitutes>();
  readonly loading = input.required<boolean>();
  readonly texts = input.required<OverviewTexts>();
  readonly canOpenMatches = input.required<boolean>();
  /** The number of open tasks that this list doesn't show. */
  readonly otherCount = input.required<number>();
  readonly matchesWanted = output();
  readonly othersWanted = output();

  protected readonly tones = tones;
}
