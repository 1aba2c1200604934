import { Component, computed, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { SeasonTransitionSummary } from '../../../core/data/competition/season-transition.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { calledPairs } from '../../../core/names/called-names.rules';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import { showsLastVisit } from '../../../core/start/last-visit';
import { dayLabelOf } from '../../../domain/matches/match-words.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { LogoComponent } from '../../../shared/logo.component';
import { leagueMark } from '../../shared/league-mark.rules';
import { SeasonSummaryComponent } from '../season/season-summary.component';
import type { SetupLeagueListItem, SetupProgressStep } from './league-row.rules';

@Component({
  selector: 'app-league-row',
  imports: [RouterLink, PhrasePipe, LoadFailedComponent, LogoComponent, SeasonSummaryComponent],
  host: { '[class.active]': 'active()' },
  templateUrl: './league-row.component.html',
  styleUrl: './league-row.component.css',
})
export class LeagueRowComponent {
  readonly item = input.required<SetupLeagueListItem>();
  readonly active = input(false);
  /** The summary of the last closed season. */
  readonly lastSeason = input<SeasonTransitionSummary>();
  /** If false, the season is still loading, and the row shows a placeholder. */
  readonly counted = input(true);
  /** The error if the season could not be loaded. */
  readonly whyNotLoaded = input<string>();
  readonly seasonBusy = input(false);
  readonly deleting = input(false);
  readonly resetting = input(false);

  readonly chosen = output();
  readonly readingWanted = output();
  readonly canOpen = input.required<(section: string) => boolean>();
  readonly stepWanted = output<SetupProgressStep>();
  readonly preparationWanted = output();
  readonly closeWanted = output();
  readonly newSeasonWanted = output();
  readonly detailsWanted = output();
  readonly deletionWanted = output();
  readonly resetWanted = output();

  private readonly language = inject(AppLanguageService).language;
  /** While true, the season can't be closed, because the cached rules and standings may be stale. */
  protected readonly showsLastVisit = showsLastVisit;
  /** Without the club's logo, which would hide the colour that an admin has chosen for the league. */
  protected readonly mark = computed(() => {
    const { league } = this.item();
    return { ...leagueMark(league), logoUrl: league.logoUrl };
  });
  /** Why the season can't be closed yet. */
  protected readonly unfinished = computed(() => {
    const { seasonClosed, progressCompleted, progressTotal, canCloseSeason, seasonActionHint } = this.item();
    const isRunning = !seasonClosed && progressCompleted === progressTotal;
    return isRunning && this.counted() && !this.whyNotLoaded() && !canCloseSeason ? seasonActionHint : '';
  });
  /** Known before the matches are loaded, so that no button moves then. */
  protected readonly mayHaveStarted = computed(
    () => this.unfinished() !== '' || ['calendar_ready', 'active'].includes(this.item().league.setupStatus),
  );
  /** No list of the dashboard shows a coming match. */
  protected readonly awaitedMatch = computed(() => {
    const match = this.unfinished() && this.item().lastAwaited;
    if (!match) return undefined;
    const day = match.scheduledDate && dayLabelOf(match.scheduledDate, this.language());
    const label = [calledPairs(onCourtLabel(match)), day].filter(Boolean).join(' · ');
    return { label, path: ['/app/league/division', match.divisionId, 'match', match.id] };
  });
}
