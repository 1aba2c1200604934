import { Component, computed, input, output } from '@angular/core';

import { calledTeams } from '../../core/names/called-names.rules';
import { PersonComponent } from '../../shared/person.component';
import { keptTogether, cardKindOf, shownSlot, type HomeMatchCardItem } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';

const mostPeopleShown = 4;

/** A card of an upcoming match or lesson. The first one is larger, with a picture. */
@Component({
  selector: 'app-upcoming-match',
  imports: [PersonComponent],
  template: `
    @let match = card();
    <button
      type="button"
      [class]="kind()"
      [class.featured]="featured()"
      [class.later]="isLater()"
      [class.postponed]="match.rescheduleRequested"
      (click)="opened.emit()"
    >
      @if (isLater()) {
        <span class="line">
          <strong class="numbers">{{ start() }}</strong>
          <span class="one-line">{{ briefly() }}</span>
        </span>
      }
      <span class="head">
        <span class="pill">{{ kindLabel() }}</span>
        <span class="when numbers">{{ keptTogether(shownSlot(match, words())) }}</span>
      </span>

      @switch (kind()) {
        @case ('league') {
          <span class="teams">
            @for (team of teams(); track $index) {
              <span class="team">
                @for (player of team; track player.name) {
                  <app-person
                    [name]="player.name"
                    [userId]="player.userId"
                    [initials]="player.initials"
                    [photoUrl]="player.avatarUrl"
                    [size]="32"
                  />
                }
                <span class="names">
                  @if ($index === 1) {
                    <span class="versus">vs</span>
                  }
                  @for (player of team; track player.name) {
                    <strong class="one-line">{{ player.called }}</strong>
                  }
                </span>
              </span>
            }
          </span>
        }
        @default {
          <span class="team">
            <span class="stack">
              @for (player of people(); track $index) {
                <app-person
                  [name]="player.name"
                  [userId]="player.userId"
                  [initials]="player.initials"
                  [photoUrl]="player.avatarUrl"
                  [size]="32"
                />
              }
            </span>
            <span class="what">
              <strong>{{ heading() }}</strong>
              @if (subtitle(); as more) {
                <span class="small">{{ more }}</span>
              }
            </span>
          </span>
        }
      }

      @if (footer().length > 0) {
        <span class="foot">
          <span class="one-line">
            @for (word of footer(); track word) {
              <span [class.court]="word === match.courtName">{{ $first ? '' : ' · ' }}{{ word }}</span>
            }
          </span>
          @if (match.statusLabel !== kindLabel()) {
            <span [class]="match.rescheduleRequested ? 'pill warn' : featured() ? 'pill' : ''">{{
              match.statusLabel
            }}</span>
          }
        </span>
      }
    </button>
  `,
  styleUrl: './upcoming-match.component.css',
})
export class UpcomingMatchComponent {
  readonly card = input.required<HomeMatchCardItem>();
  readonly words = input.required<HomeWords>();
  readonly featured = input(false);
  readonly opened = output();

  protected readonly keptTogether = keptTogether;
  protected readonly shownSlot = shownSlot;
  protected readonly kind = computed(() => cardKindOf(this.card()));
  protected readonly kindLabel = computed(() => {
    const { leagueKind, friendlyKind, trainingKind } = this.words().page;
    return { league: leagueKind, friendly: friendlyKind, training: trainingKind }[this.kind()];
  });

  /** On a phone, later cards are a single line, so that the open tasks below are on the first screen. */
  protected readonly isLater = computed(() => !this.featured() && !this.card().rescheduleRequested);
  protected readonly start = computed(() => shownSlot(this.card(), this.words()).replace(/ - .*/, ''));
  protected readonly briefly = computed(() => (this.kind() === 'league' ? this.card().roundName : this.heading()));

  /** The players' short names. The match details show the full names. */
  protected readonly teams = computed(() => calledTeams([this.card().teamAPlayers, this.card().teamBPlayers]));
  protected readonly people = computed(() =>
    (this.card().friendlyParticipants ?? this.card().teamAPlayers).slice(0, mostPeopleShown),
  );
  private readonly lesson = computed(() => {
    const { page } = this.words();
    const coach = this.card().trainingCoachName?.trim();
    return coach ? page.trainingWith(coach) : page.trainingSession;
  });
  protected readonly heading = computed(() =>
    this.kind() === 'training' ? this.card().divisionName || this.lesson() : this.words().page.friendlyTitle,
  );
  protected readonly subtitle = computed(() =>
    this.kind() === 'training' && this.card().divisionName ? this.lesson() : undefined,
  );

  /** The round or the number of players, and the court, without words that the card already shows. */
  protected readonly footer = computed(() => {
    const { page } = this.words();
    const { friendlyParticipants: players, roundName, courtName } = this.card();
    const count = players?.length === 1 ? page.onePlayer : page.players(players?.length ?? 0);
    return [players ? count : roundName, courtName].filter((word) => word && word !== this.kindLabel());
  });
}
