import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';

import { clock } from '../../core/tools/clock';
import { DialogComponent } from '../../shared/dialog.component';
import { friendlyMatchActionsTopic } from '../../shared/friendly-match/friendly-match-actions.topic';
import { FriendlyMatchButtonsComponent } from '../../shared/friendly-match/friendly-match-buttons.component';
import { FriendlyMatchCancelDialogComponent } from '../../shared/friendly-match/friendly-match-cancel-dialog.component';
import { closedAfterStart, getFriendlyMatchStatusLabel } from '../../shared/friendly-match/friendly-match-labels.rules';
import { friendlyMatchTexts } from '../../shared/friendly-match/friendly-match.texts';
import { PersonComponent } from '../../shared/person.component';
import { cardKindOf, matchPagePath, shownSlot, type HomeMatchCardItem } from './home-cards.rules';
import { getOverdueMatchStatus } from '../match-detail/match-status.rules';
import type { HomeWords } from './home-cards.texts';
import type { MatchDetailsTopic } from './match-details.topic';

/**
 * Time, court and players of a match. A league match also has links to its page and its chat. Users can join, leave and
 * cancel a friendly match.
 */
@Component({
  selector: 'app-match-details-dialog',
  imports: [
    DialogComponent,
    FriendlyMatchButtonsComponent,
    FriendlyMatchCancelDialogComponent,
    PersonComponent,
    RouterLink,
  ],
  template: `
    @let texts = words().shared;
    @if (card(); as match) {
      <app-dialog
        [heading]="headingOf(match)"
        [closeLabel]="texts.closeLabel"
        [open]="details().selectedUpcomingMatch() !== null"
        (closed)="details().closeUpcomingMatchDetails()"
      >
        <ng-template>
          <dl>
            <div class="when">
              <dt>{{ texts.dateTimeLabel }}</dt>
              <dd class="numbers">{{ shownSlot(match, words()) }}</dd>
            </div>
            <div>
              <dt>{{ kindOf(match) === 'league' ? texts.courtLabel : words().page.levelLabel }}</dt>
              <dd>{{ match.courtName }}</dd>
            </div>
            @if (match.entryCode; as code) {
              <div>
                <dt>{{ texts.entryCodeLabel }}</dt>
                <dd class="numbers">{{ code }}</dd>
              </div>
            }
            <div>
              <dt>{{ texts.statusLabel }}</dt>
              <dd>{{ status() ?? match.statusLabel }}</dd>
            </div>
          </dl>
          <div class="teams">
            @for (team of [match.teamAPlayers, match.teamBPlayers]; track $index) {
              @if ($index === 1) {
                <span class="versus">vs</span>
              }
              <ul>
                @for (player of team; track $index) {
                  <li>
                    <app-person
                      [name]="player.name"
                      [userId]="player.userId"
                      [initials]="player.initials"
                      [photoUrl]="player.avatarUrl"
                      [size]="52"
                    />
                    <span>{{ player.name }}</span>
                  </li>
                }
              </ul>
            }
          </div>
          @if (details().chatError(); as error) {
            <p class="notice bad" role="alert">{{ error }}</p>
          }
          @if (details().friendlyMatch(); as game) {
            @if (actions.getFriendlyMatchActionError(game.id); as error) {
              <p class="notice bad" role="alert">{{ error }}</p>
            }
            <app-friendly-match-buttons [actions]="actions" [match]="game" [texts]="friendlyTexts()" />
          }
          @if (kindOf(match) === 'league') {
            <div class="app-dialog-foot">
              <button
                type="button"
                class="button quiet"
                [disabled]="details().openingMatchChat()"
                (click)="details().openOrCreateChatFromMatchDetails(match)"
              >
                {{ chatLabel(match) }}
              </button>
              <a
                class="button"
                [routerLink]="getMatchRouterLink(match)"
                (click)="details().closeUpcomingMatchDetails()"
              >
                {{ texts.viewMatchLabel }}
              </a>
            </div>
          }
        </ng-template>
      </app-dialog>
    }
    <app-friendly-match-cancel-dialog [actions]="actions" [texts]="friendlyTexts()" />
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(96px, 1fr));
      gap: var(--space-3);
      padding: var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    .when {
      grid-column: 1 / -1;
    }

    dt {
      color: var(--ink-soft);
      font-size: var(--text-small);
    }

    dd {
      font-weight: var(--weight-card);
    }

    .teams {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto minmax(0, 1fr);
      gap: var(--space-1);
    }

    /* Aligns "vs" with the avatars, even if the names have several lines. */
    .versus {
      line-height: 52px;
      color: var(--ink-soft);
      font-weight: var(--weight-title);
    }

    ul {
      display: flex;
      justify-content: center;
      gap: var(--space-1);
    }

    li {
      display: grid;
      flex: 1 1 0;
      justify-items: center;
      align-content: start;
      gap: var(--space-1);
      min-width: 0;
      font-size: var(--text-tiny);
      font-weight: var(--weight-strong);
      line-height: 1.25;
      text-align: center;
      overflow-wrap: break-word;
    }

    /* Large font size: one name a line. */
    @container (width < 15em) {
      dl,
      .teams {
        grid-template-columns: minmax(0, 1fr);
      }

      ul {
        display: grid;
        grid-template-columns: minmax(0, 1fr);
      }

      li {
        justify-items: start;
        text-align: left;
      }

      li > app-person {
        display: none;
      }

      .versus {
        line-height: 1.5;
      }
    }
  `,
})
export class MatchDetailsDialogComponent {
  readonly details = input.required<MatchDetailsTopic>();
  readonly words = input.required<HomeWords>();

  protected readonly card = computed(() => this.details().selectedUpcomingMatch());

  protected readonly friendlyTexts = computed(() => friendlyMatchTexts[this.words().language]);
  protected readonly status = computed(() => {
    const [friendly, match] = [this.details().friendlyMatch(), this.details().leagueMatch()];
    if (friendly) return getFriendlyMatchStatusLabel(closedAfterStart(friendly, clock.now()), this.friendlyTexts());
    return match && getOverdueMatchStatus(match, this.words().language)?.label;
  });
  protected readonly actions = friendlyMatchActionsTopic({
    userId: computed(() => this.details().userId()),
    language: computed(() => this.words().language),
    place: computed(() => this.card()?.id),
  });

  protected readonly kindOf = cardKindOf;
  protected readonly shownSlot = shownSlot;
  protected readonly getMatchRouterLink = matchPagePath;

  protected readonly headingOf = ({ divisionName, roundName }: HomeMatchCardItem): string =>
    [...new Set([divisionName, roundName])].filter(Boolean).join(' - ');

  protected chatLabel(match: HomeMatchCardItem): string {
    const { openingChat, openChat, createChat } = this.words().page;
    if (this.details().openingMatchChat()) return openingChat;
    return this.details().getExistingMatchChatChannel(match) ? openChat : createChat;
  }
}
