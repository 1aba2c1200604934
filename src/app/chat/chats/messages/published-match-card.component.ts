import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';

import type { Match } from '../../../core/data/matches/match.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { translateCourtLabel, translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { dateFormat } from '../../../core/language/date-format';
import { getLeagueIdFromDivisionId } from '../../../core/names/competition-id.rules';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { addDays, localDate } from '../../../core/tools/calendar.rules';
import { DivisionService } from '../../../domain/divisions/division.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { nearDayOf } from '../../../domain/matches/match-words.rules';
import { dayOfStart } from '../../../domain/matches/match-night.rules';
import { RoundService } from '../../../domain/matches/round.service';
import { chatScoreLabel } from '../../../domain/match-workflow/messages/message-parts.rules';
import { workflowTexts } from '../../../domain/match-workflow/messages/workflow.texts';
import { MatchCourtLineupComponent } from '../../../shared/match-court-lineup.component';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import type { ChatTexts } from '../texts/chat.texts';
import type { MessageRow } from './message-rows.rules';

/** A league match that was published in the channel. */
@Component({
  selector: 'app-published-match-card',
  imports: [MatchCourtLineupComponent],
  template: `
    @let names = players();
    @let texts = chats().scene.texts();
    <app-match-court-lineup
      [compact]="true"
      [topLeftLabel]="divisionAndRound()"
      [topRightLabel]="court() || texts.courtOpen"
      [teamALabel]="texts.teamA"
      [teamBLabel]="texts.teamB"
      [resultLabel]="score()"
      [userIds]="[names[0].userId, names[1].userId, names[2].userId, names[3].userId]"
      [teamAPlayer1Name]="names[0].name"
      [teamAPlayer2Name]="names[1].name"
      [teamBPlayer1Name]="names[2].name"
      [teamBPlayer2Name]="names[3].name"
      [teamAPlayer1AvatarUrl]="names[0].avatarUrl"
      [teamAPlayer2AvatarUrl]="names[1].avatarUrl"
      [teamBPlayer1AvatarUrl]="names[2].avatarUrl"
      [teamBPlayer2AvatarUrl]="names[3].avatarUrl"
    />
    <div class="words">
      <p class="title">
        <span aria-hidden="true">{{ isResult() ? '✅' : '📅' }}</span>
        <strong>{{ title() }}</strong>
        <time class="numbers" [attr.datetime]="row().message.createdAt">{{ time() }}</time>
      </p>
      <p class="when numbers">{{ when() }}</p>
      <button type="button" class="button quiet" (click)="openPublishedMatch()">{{ texts.seeMatch }}</button>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1.8fr) minmax(150px, 1fr);
      gap: var(--space-3);
      box-sizing: border-box;
      width: min(100%, 560px);
      margin: 0 auto;
      padding: var(--space-2);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-card);
    }

    .words {
      display: flex;
      flex-direction: column;
      gap: var(--space-1);
      padding: var(--space-1) var(--space-1) 0 0;
    }

    .title {
      display: flex;
      gap: 6px;
      font-size: var(--text-body);
      line-height: 1.45;
      letter-spacing: 0;
    }

    time {
      margin-left: auto;
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-body);
    }

    .when {
      font-weight: var(--weight-card);
    }

    .button {
      width: 100%;
      min-height: 44px;
      margin-top: auto;
    }

    @media (width <= 560px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
      }

      .words {
        padding: 0 var(--space-2) var(--space-1);
      }
    }
  `,
})
export class PublishedMatchCardComponent {
  private readonly router = inject(Router);
  private readonly divisions = inject(DivisionService);
  private readonly rounds = inject(RoundService);
  private readonly people = inject(MatchPeopleService);
  private readonly leagues = inject(LeagueContextService);

  readonly chats = input.required<ChatsTopic>();
  readonly row = input.required<MessageRow>();
  readonly match = input.required<Match>();

  protected readonly isResult = computed(() => this.row().message.matchPublicationKind === 'result');
  protected readonly title = computed(() => {
    const texts = workflowTexts[this.chats().scene.language()];
    return this.isResult() ? texts.finalResult : texts.upcomingMatch;
  });
  protected readonly time = computed(() => getMessageTimeLabel(this.row().message));
  protected readonly score = computed(() => chatScoreLabel(this.match().score));
  protected readonly when = computed(() => {
    const { scene, view } = this.chats();
    return getPublishedMatchDateTimeLabel(this.match(), localDate(view.today()), scene.language(), scene.texts());
  });
  protected readonly divisionAndRound = computed(() => {
    const { divisionId, roundId } = this.match();
    const names = [
      this.divisions.getDivisionById(divisionId)?.name ?? divisionId,
      this.rounds.getRoundById(roundId)?.name ?? roundId,
    ];
    return translateRoundAndDivisionLabels(names.filter(Boolean).join(' · '), this.chats().scene.language());
  });
  protected readonly court = computed(() => translateCourtLabel(this.match().courtName, this.chats().scene.language()));
  protected readonly players = computed(() => this.people.of(this.match()));

  protected openPublishedMatch(): void {
    const { divisionId, id } = this.match();
    // Several leagues can share the channel, and the match page only shows matches of the open one.
    this.leagues.selectLeagueById(getLeagueIdFromDivisionId(divisionId));
    void this.router.navigate(['/app/league/division', divisionId, 'match', id]);
  }
}

/** Returns the day and times of a match, such as "Hoje · 19:00 - 20:30". */
function getPublishedMatchDateTimeLabel(
  match: Match,
  today: string,
  language: AppLanguage,
  { matchDateOpen }: Pick<ChatTexts, 'matchDateOpen'>,
): string {
  const [date = '', start, end] = [match.scheduledDate, match.scheduledStartTime, match.scheduledEndTime].map(
    (text) => text?.trim() ?? '',
  );
  const times = [start, end].filter(Boolean).join(' - ');
  if (!date) return start || matchDateOpen;
  const days = [0, 1].find((near) => addDays(today, near) === date);
  const near = days === undefined ? undefined : nearDayOf(days, start, language);
  const day = near ?? dayOfStart(dayLabel(date, language), start, language);
  return start ? `${day} · ${times}` : day;
}

function dayLabel(date: string, language: AppLanguage): string {
  const day = new Date(`${date}T12:00:00`);
  if (Number.isNaN(day.getTime())) return date;
  return dateFormat(language, { weekday: 'short', day: '2-digit', month: '2-digit' }).format(day);
}
