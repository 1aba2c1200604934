import { Component, input } from '@angular/core';

import type { LeagueParticipation, PlayerLeagueDraft } from './league-drafts.rules';
import type { PlayerDetailTopic } from './player-detail.topic';
import type { PlayerDetailTexts } from './player-detail.texts';

/** Shows and edits the player's participation in each league of the club. */
@Component({
  selector: 'app-league-drafts',
  template: `
    @let words = texts();
    <details>
      <summary>
        <h3 class="card-title">{{ words.leagues }}</h3>
        <span class="info" aria-hidden="true">i</span>
      </summary>
      <p class="soft small">{{ words.leaguesInfo }}</p>
    </details>
    <ul>
      @for (draft of detail().visibleDrafts(); track draft.leagueId) {
        @let isFixed = draft.rosterLocked || !draft.isKnown;
        <li>
          <strong>{{ draft.leagueName }}</strong>
          @if (detail().isEditing()) {
            <label class="field">
              <span class="label">{{ words.participation }}</span>
              <select
                #participation
                class="input"
                [attr.aria-label]="words.participationIn + ' ' + draft.leagueName"
                [disabled]="isFixed"
                (change)="changeParticipation(draft.leagueId, participation.value)"
              >
                @for (status of participations; track status) {
                  <option [value]="status" [selected]="status === draft.status">{{ words[status] }}</option>
                }
              </select>
            </label>
            @if (draft.status === 'division') {
              <label class="field">
                <span class="label">{{ words.division }}</span>
                <select
                  #division
                  class="input"
                  [attr.aria-label]="words.divisionIn + ' ' + draft.leagueName"
                  [disabled]="isFixed"
                  (change)="detail().changeLeagueDivision(draft.leagueId, division.value)"
                >
                  <option value="" [selected]="draft.divisionId === ''">{{ words.chooseDivision }}</option>
                  @for (option of draft.divisions; track option.id) {
                    <option [value]="option.id" [selected]="option.id === draft.divisionId">{{ option.name }}</option>
                  }
                </select>
              </label>
            }
            @if (draft.rosterLocked) {
              <span class="hint">{{ words.locked }}</span>
              @if (detail().leftPlaceIn(draft); as place) {
                <button type="button" class="button quiet small" (click)="detail().returnPlayer(place)">
                  {{ detail().returnLabel(place.displayName) }}
                </button>
              }
            }
          } @else {
            <span class="pill">{{ labelOf(draft) }}</span>
          }
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-2);
    }

    summary {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-height: 44px;
      cursor: pointer;
      list-style: none;
    }

    summary::-webkit-details-marker {
      display: none;
    }

    .info {
      display: grid;
      place-items: center;
      width: 20px;
      height: 20px;
      border-radius: 50%;
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-size: var(--text-tiny);
      font-weight: var(--weight-title);
    }

    li {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      gap: var(--space-2) var(--space-3);
      padding: 10px 0;
      border-top: 1px solid var(--line);
      overflow-wrap: anywhere;
    }

    .pill {
      white-space: normal;
    }

    li > .field {
      grid-column: 1 / -1;
    }
  `,
})
export class LeagueDraftsComponent {
  readonly detail = input.required<PlayerDetailTopic>();
  readonly texts = input.required<PlayerDetailTexts>();
  protected readonly participations = ['removed', 'substitute', 'division'] as const;

  protected labelOf({ status, divisionId, divisions }: PlayerLeagueDraft): string {
    if (status !== 'division') return this.texts()[status];
    return divisions.find(({ id }) => id === divisionId)?.name ?? this.texts().openDivision;
  }

  protected changeParticipation(leagueId: string, value: string): void {
    this.detail().changeLeagueParticipation(leagueId, value as LeagueParticipation);
  }
}
