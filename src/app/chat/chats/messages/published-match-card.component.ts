import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';

import type { Match } from '../../../core/data/matches/match.record';
import { translateCourtLabel, translateRoundAndDivisionLabels } from '../../../core/language/competition-label.rules';
import { getLeagueIdFromDivisionId } from '../../../core/names/competition-id.rules';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { clock } from '../../../core/tools/clock';
import { DivisionService } from '../../../domain/divisions/division.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { slotLabelOf } from '../../../domain/matches/match-words.rules';
import { RoundService } from '../../../domain/matches/round.service';
import { chatScoreLabel } from '../../../domain/match-workflow/messages/message-parts.rules';
import { workflowTexts } from '../../../domain/match-workflow/messages/workflow.texts';
import { MatchCourtLineupComponent } from '../../../shared/match-court-lineup.component';
import { getMessageTimeLabel } from '../chat-dates.rules';
import type { ChatsTopic } from '../chats.topic';
import type { MessageRow } from './message-rows.rules';

/** A league match that was published in the channel. */
@Component({
  selector: 'app-published-match-card',
  imports: [MatchCourtLineupComponent],
  template: `
    @let texts = chats().scene.texts();
    @let names = players();
    <app-match-court-lineup
      [compact]="true"
      [topLeftLabel]="divisionAndRound()"
      [topRightLabel]="court() || texts.courtOpen"
      [teamALabel]="texts.teamA"
      [teamBLabel]="texts.teamB"
      [resultLabel]="score()"
      [score]="match().score"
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
      <button type="button" class="button quiet" (click)="openPublishedMatch()">
        {{ texts.seeMatch }}
      </button>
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
  protected readonly time = computed(() => getMessageTimeLabel(this.row().message));
  protected readonly score = computed(() => chatScoreLabel(this.match().score));
  private readonly language = computed(() => this.chats().scene.language());
  private readonly stepTexts = computed(() => workflowTexts[this.language()]);
  protected readonly title = computed(() =>
    this.isResult() ? this.stepTexts().finalResult : this.stepTexts().upcomingMatch,
  );
  protected readonly court = computed(() => translateCourtLabel(this.match().courtName, this.language()));
  protected readonly when = computed(() =>
    slotLabelOf(this.match(), this.language(), this.stepTexts().openSlot, clock.today()),
  );
  protected readonly divisionAndRound = computed(() => {
    const { divisionId, roundId } = this.match();
    const names = [
      this.divisions.getDivisionById(divisionId)?.name ?? divisionId,
      this.rounds.getRoundById(roundId)?.name ?? roundId,
    ];
    return translateRoundAndDivisionLabels(names.filter(Boolean).join(' · '), this.language());
  });
  protected readonly players = computed(() => this.people.of(this.match()));

  protected openPublishedMatch(): void {
    const { divisionId, id } = this.match();
    // Several leagues can share the channel, and the match page only shows matches of the open one.
    this.leagues.selectLeagueById(getLeagueIdFromDivisionId(divisionId));
    void this.router.navigate(['/app/league/division', divisionId, 'match', id]);
  }
}
