/*
 * Draws the matches of the next 3 or 7 days as rows, each with its slot, a link to the match and,
 * if publishing is allowed, a button that announces it. The component stores neither the chosen
 * window nor the published state: chips and buttons call the topics passed in as inputs, and the
 * template reads the new state back from their signals. Rows appear in portions, as the list grows
 * when its end marker is reached.
 */
import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import type { AppLanguage } from '../../../core/language/app-language';
import { growingList, ListEndComponent } from '../../shared/growing-list';
import { ShowAllComponent } from '../../../shared/show-all.component';
import { matchKeyOf } from '../../shared/matches/busy-matches';
import type { MatchListsTopic } from '../lists/match-lists.topic';
import { MatchRowComponent } from '../../shared/matches/match-row.component';
import { getUpcomingMatchSlotLabel } from './communication.rules';
import { communicationTexts } from './communication.texts';
import type { ChannelPublicationTopic } from './channel-publication.topic';

/**
 * The const assertion keeps the literal types 3 and 7, which setUpcomingMatchesWindow requires. A
 * plain number would not fit its parameter.
 */
const windows = [3, 7] as const;

/** Upcoming matches, to announce them. */
@Component({
  selector: 'app-upcoming-panel',
  imports: [ListEndComponent, MatchRowComponent, RouterLink, ShowAllComponent],
  template: `
    <div class="tools">
      <span class="soft small">{{ texts().upcomingMatchesWindowLabel }}</span>
      @for (days of windows; track days) {
        <button
          type="button"
          class="chip"
          [attr.aria-pressed]="lists().upcomingMatchesWindow() === days"
          (click)="lists().setUpcomingMatchesWindow(days)"
        >
          {{ texts().upcomingMatchesWindowOptionLabel(days) }}
        </button>
      }
    </div>
    <p class="soft small">
      {{
        texts().upcomingMatchesCountLabel(lists().upcomingScheduledMatches().length, lists().upcomingMatchesWindow())
      }}
    </p>
    <div class="rows">
      @for (item of list.shown(); track keyOf(item)) {
        <app-match-row
          [item]="item"
          [ribbon]="publication().isUpcomingMatchPublished(item) ? texts().communicationPublishedLabel : ''"
          [withCourt]="false"
          [language]="language()"
        >
          <p>
            <strong>{{ slotOf(item, language()) }}</strong>
          </p>
          <a row-action class="act" [routerLink]="['/app/league/division', item.divisionId, 'match', item.matchId]">
            {{ texts().upcomingMatchOpenLabel }}
          </a>
          @if (publication().canPublish()) {
            <button
              row-action
              type="button"
              class="button quiet small"
              (click)="publication().publishUpcomingMatchToGlobalChat(item)"
            >
              {{ texts().communicationPublishLabel }}
            </button>
          }
        </app-match-row>
      } @empty {
        <div class="state">
          <h3 class="card-title">{{ texts().upcomingEmptyTitle(lists().upcomingMatchesWindow()) }}</h3>
          <p>{{ texts().upcomingEmptyBody }}</p>
        </div>
      }
      <app-show-all [count]="list.count()" [of]="list.start()" />
      @if (list.end(); as end) {
        <app-list-end [at]="end" (reached)="list.grow()" />
      }
    </div>
  `,
  styleUrl: './communication-panel.css',
})
export class UpcomingPanelComponent {
  readonly lists = input.required<MatchListsTopic>();
  /**
   * Decides per match whether the published ribbon shows, and for the whole panel whether there
   * are publish buttons.
   */
  readonly publication = input.required<ChannelPublicationTopic>();
  readonly language = input.required<AppLanguage>();

  /**
   * A template can only reach members of its class, so the constant and the two imported functions
   * below are made available as fields.
   */
  protected readonly windows = windows;
  protected readonly texts = computed(() => communicationTexts[this.language()]);
  /**
   * Both arguments are functions because a required input has no value yet while fields are
   * initialised, and reading it directly here would throw. The count label in the template uses
   * the full list instead, so it can be higher than the number of rows drawn.
   */
  protected readonly list = growingList(
    computed(() => this.lists().upcomingScheduledMatches()),
    () => this.lists().upcomingMatchesWindow(),
  );
  /**
   * Rows are tracked by match key, since each new computation of the list creates new item
   * objects. Tracking the objects themselves would rebuild the rows.
   */
  protected readonly keyOf = matchKeyOf;
  protected readonly slotOf = getUpcomingMatchSlotLabel;
}
