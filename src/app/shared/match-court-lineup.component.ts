import { Component, computed, inject, input, signal } from '@angular/core';

import type { Match } from '../core/data/matches/match.record';
import { AppLanguageService } from '../core/language/app-language.service';
import { calledTeams } from '../core/names/called-names.rules';
import { initialsOf } from '../core/names/initials';
import { withoutSubstituteMark } from '../core/names/match-player-name.rules';
import { winnerOf } from '../domain/matches/match-score.rules';
import { PersonComponent } from './person.component';

const spoken = {
  'pt-PT': { against: ' contra ', result: 'Resultado ', fullNames: 'Nomes completos' },
  'en-GB': { against: ' against ', result: 'Result ', fullNames: 'Full names' },
  'es-ES': { against: ' contra ', result: 'Resultado ', fullNames: 'Nombres completos' },
};

const tones = ['scheduled', 'submitted', 'confirmed', 'final', 'conflict', 'overdue'];

/** A court in perspective with the four players of a match. */
@Component({
  selector: 'app-match-court-lineup',
  imports: [PersonComponent],
  host: { '[class]': 'winnerOf(score())', '[class.compact]': 'compact()', '[class.detail]': 'detail()' },
  template: `
    <div role="group" [attr.aria-label]="teamALabel() + words().against + teamBLabel()">
      <div class="frame">
        <div class="court" aria-hidden="true">
          <div class="floor">
            <i class="service near"></i><i class="service far"></i><i class="centre"></i> <i class="end near"></i
            ><i class="end far"></i><i class="side near"></i><i class="side far"></i> <i class="net"></i
            ><i class="post first"></i><i class="post second"></i>
          </div>
        </div>

        @for (player of players(); track player.id) {
          <div class="player" aria-hidden="true" [class]="player.id">
            <app-person
              [name]="player.name"
              [userId]="player.userId"
              [initials]="getInitials(withoutSubstituteMark(player.name))"
              [photoUrl]="player.avatarUrl"
              [size]="44"
            />
            <span class="name">{{ (areNamesFull() ? player.name : player.called) || 'Sub' }}</span>
          </div>
        }

        <button
          type="button"
          [attr.aria-label]="words().fullNames"
          [attr.aria-pressed]="areNamesFull()"
          (click)="areNamesFull.set(!areNamesFull())"
        ></button>
        <span class="corner left" [class]="tone()">{{ topLeftLabel() || teamALabel() }}</span>
        <span class="corner right">{{ topRightLabel() || teamBLabel() }}</span>
        @if (resultLabel(); as result) {
          <span class="result numbers" role="img" [attr.aria-label]="words().result + result">{{ result }}</span>
        }
      </div>
      <p class="visually-hidden">{{ teamALabel() }}: {{ teamAPlayer1Name() }}, {{ teamAPlayer2Name() }}</p>
      <p class="visually-hidden">{{ teamBLabel() }}: {{ teamBPlayer1Name() }}, {{ teamBPlayer2Name() }}</p>
    </div>
  `,
  styles: `
    :host {
      --court-scale: 0.62;
      --court-top: 58%;
      --avatar: 44px;
      /* A hundredth of the court's width, on which the players stand. */
      --hundredth: 5px;
      --marker: 124px;
      display: block;
      container-type: inline-size;
    }

    .frame {
      position: relative;
      height: 272px;
      overflow: hidden;
      border-radius: var(--corner-card);
      background: linear-gradient(180deg, #bfdcf8, #e4effb 55%, #cfdff2);
    }

    .court {
      position: absolute;
      top: var(--court-top);
      left: 50%;
      width: 700px;
      height: 350px;
      margin: -175px 0 0 -350px;
      transform: scale(var(--court-scale));
    }

    .floor {
      position: absolute;
      inset: 0;
      box-sizing: border-box;
      border: 5px solid #fff;
      background: linear-gradient(100deg, #2f80f5, #1a4fb8);
      transform: rotateX(60deg) rotateZ(-35deg);
      transform-style: preserve-3d;
    }

    .floor > i {
      position: absolute;
      box-sizing: border-box;
    }

    .service {
      inset: 0 auto;
      width: 5px;
      background: #fff;
    }

    .service.near {
      left: 15%;
    }

    .service.far {
      right: 15%;
    }

    .centre {
      top: calc(50% - 2.5px);
      right: 15%;
      left: 15%;
      height: 5px;
      background: #fff;
    }

    /* Walls and net are rotated at their edge. */
    .end,
    .net {
      top: 0;
      bottom: 0;
      width: 80px;
      transform-origin: left center;
      transform: rotateY(-90deg);
    }

    .end {
      border: 3px solid rgb(255 255 255 / 70%);
      background: rgb(214 233 255 / 32%);
    }

    .end.near {
      left: -5px;
    }

    .end.far {
      left: 100%;
    }

    .net {
      left: 50%;
      width: 30px;
      border-right: 6px solid #fff;
      background: repeating-linear-gradient(0deg, rgb(255 255 255 / 45%) 0 2px, transparent 2px 9px);
    }

    .side {
      right: 0;
      left: 0;
      height: 80px;
      border: 3px solid rgb(255 255 255 / 70%);
      /* Glass at both ends, and a mesh between them. */
      background:
        linear-gradient(90deg, rgb(214 233 255 / 32%) 25%, transparent 25% 75%, rgb(214 233 255 / 32%) 75%),
        repeating-linear-gradient(90deg, rgb(255 255 255 / 34%) 0 2px, transparent 2px 12px) center / 50% no-repeat,
        repeating-linear-gradient(0deg, rgb(255 255 255 / 34%) 0 2px, transparent 2px 12px) center / 50% no-repeat;
      transform-origin: center top;
      transform: rotateX(90deg);
    }

    .side.near {
      top: 100%;
    }

    .side.far {
      top: -5px;
    }

    .post {
      top: -5px;
      width: 150px;
      height: 6px;
      background: linear-gradient(90deg, #7b8aa1 88%, #fff7cf 88%);
      transform-origin: left center;
      transform: rotateY(-90deg);
    }

    .post.first {
      left: 38%;
    }

    .post.second {
      left: 62%;
    }

    .player {
      position: absolute;
      display: grid;
      justify-items: center;
      gap: 3px;
      width: var(--marker);
      /* The picture stays in place even if the name wraps. */
      transform: translate(-50%, calc(var(--avatar) / -2 - 10px));
    }

    .team-a-player-1 {
      top: 62%;
      left: calc(50% - 30 * var(--hundredth));
    }

    .team-a-player-2 {
      top: 64%;
      left: calc(50% - 6.5 * var(--hundredth));
    }

    .team-b-player-1 {
      top: 37%;
      left: calc(50% + 7 * var(--hundredth));
    }

    .team-b-player-2 {
      top: 45%;
      left: calc(50% + 31 * var(--hundredth));
    }

    .player app-person {
      width: var(--avatar);
      height: var(--avatar);
      border: 3px solid #fff;
      box-shadow: 0 4px 10px rgb(11 27 51 / 35%);
      font-size: calc(var(--avatar) * 0.36);
    }

    /* The ring shows who has won. */
    :host(.teamA) [class*='team-a'] app-person,
    :host(.teamB) [class*='team-b'] app-person {
      border-color: var(--ball);
    }

    /* Leaves room for the next player. */
    .name {
      display: -webkit-box;
      box-sizing: border-box;
      max-width: min(100%, 23cqi);
      padding: 1px 8px;
      border-radius: var(--corner-small);
      overflow: hidden;
      background: rgb(255 255 255 / 92%);
      font-size: var(--text-tiny);
      font-weight: var(--weight-card);
      line-height: 1.3;
      text-align: center;
      overflow-wrap: anywhere;
      text-wrap: balance;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }

    /* The whole court is the button. */
    button {
      position: absolute;
      inset: 0;
      width: 100%;
      border: 0;
      border-radius: inherit;
      background: transparent;
    }

    .corner {
      position: absolute;
      top: 14px;
      max-width: calc(50% - 18px);
      padding: 4px 12px;
      box-sizing: border-box;
      border-radius: var(--corner-control);
      background: var(--surface);
      color: var(--primary-deep);
      font-size: var(--text-small);
      font-weight: var(--weight-card);
      line-height: 1.35;
      /* Wrap a long text instead of cutting it off: its end says how late a match is. */
      overflow-wrap: break-word;
      text-wrap: balance;
    }

    .corner.left {
      left: 14px;
    }

    .corner.right {
      right: 14px;
      text-align: right;
    }

    .corner.scheduled {
      color: var(--ink-soft);
    }

    .corner.submitted {
      background: var(--warn-wash);
      color: var(--warn);
    }

    .corner.confirmed,
    .corner.final {
      background: var(--good-wash);
      color: var(--good);
    }

    .corner.conflict,
    .corner.overdue {
      background: var(--bad-wash);
      color: var(--bad);
    }

    .result {
      position: absolute;
      right: 18px;
      bottom: 16px;
      padding: 6px 16px;
      border-radius: var(--corner-round);
      background: var(--ink);
      color: #fff;
      font-size: 22px;
      font-weight: var(--weight-title);
    }

    :host(.detail) .frame {
      background: linear-gradient(180deg, #12305f, #0e2145);
    }

    :host(.detail) .floor {
      background: linear-gradient(100deg, #2466d3, #143c8c);
    }

    :host(.detail) .corner {
      background: rgb(11 27 51 / 72%);
      color: #fff;
    }

    :host(.detail) .name {
      background: rgb(11 27 51 / 78%);
      color: #fff;
    }

    @container (width <= 620px) {
      .frame {
        --hundredth: 1cqi;
      }

      :host(:not(.compact)) .frame {
        height: 250px;
      }

      :host(:not(.compact)) .court {
        transform: scale(0.69);
      }

      .result {
        right: 14px;
        bottom: 14px;
        font-size: 16px;
      }
    }

    /* With a large font, list the players below the court. */
    @container (width < 15em) {
      .name,
      .corner {
        font-size: 12px;
      }

      .visually-hidden {
        position: static;
        width: auto;
        height: auto;
        margin-top: var(--space-2);
        clip-path: none;
        font-weight: var(--weight-strong);
        white-space: normal;
      }
    }

    @container (width <= 470px) {
      :host(:not(.compact)) .court {
        top: 60%;
        transform: scale(0.47);
      }

      .player {
        --avatar: 38px;
        width: 96px;
      }

      .name {
        padding: 1px 4px;
      }
    }

    @container (width <= 300px) {
      .name {
        padding-inline: 2px;
      }
    }

    @container (width <= 355px) {
      :host(:not(.compact)) .court {
        transform: scale(0.4);
      }
    }

    :host(.compact) {
      --court-scale: 0.46;
      --court-top: 60%;
    }

    :host(.compact) .frame {
      height: 250px;
    }

    :host(.compact) .player {
      --avatar: 28px;
      width: 82px;
    }

    :host(.compact) .corner {
      top: 8px;
      padding: 2px 8px;
      font-size: var(--text-tiny);
    }

    :host(.compact) .corner.left {
      left: 8px;
    }

    :host(.compact) .corner.right {
      right: 8px;
    }

    :host(.compact) .result {
      right: 12px;
      bottom: 12px;
      padding: 3px 10px;
      font-size: var(--text-small);
    }
  `,
})
export class MatchCourtLineupComponent {
  private readonly languages = inject(AppLanguageService);
  protected readonly words = computed(() => this.languages.resolve(spoken));

  readonly teamAPlayer1Name = input('');
  readonly teamAPlayer2Name = input('');
  readonly teamBPlayer1Name = input('');
  readonly teamBPlayer2Name = input('');
  readonly teamAPlayer1AvatarUrl = input('');
  readonly teamAPlayer2AvatarUrl = input('');
  readonly teamBPlayer1AvatarUrl = input('');
  readonly teamBPlayer2AvatarUrl = input('');
  /** The known accounts of the four players, in the order of the names. */
  readonly userIds = input<readonly (string | undefined)[]>([]);
  readonly teamALabel = input('Equipa A');
  readonly teamBLabel = input('Equipa B');
  readonly topLeftLabel = input('');
  readonly topLeftTone = input('scheduled');
  readonly topRightLabel = input('');
  readonly resultLabel = input('');
  readonly score = input<Match['score']>();
  readonly compact = input(false);
  readonly detail = input(false);

  protected readonly areNamesFull = signal(false);
  readonly players = computed(() => {
    const players = [
      { id: 'team-a-player-1', name: this.teamAPlayer1Name(), avatarUrl: this.teamAPlayer1AvatarUrl() },
      { id: 'team-a-player-2', name: this.teamAPlayer2Name(), avatarUrl: this.teamAPlayer2AvatarUrl() },
      { id: 'team-b-player-1', name: this.teamBPlayer1Name(), avatarUrl: this.teamBPlayer1AvatarUrl() },
      { id: 'team-b-player-2', name: this.teamBPlayer2Name(), avatarUrl: this.teamBPlayer2AvatarUrl() },
    ];
    return calledTeams([players])
      .flat()
      .map((player, place) => ({ ...player, userId: this.userIds()[place] }));
  });

  protected readonly winnerOf = winnerOf;
  protected readonly withoutSubstituteMark = withoutSubstituteMark;
  protected readonly tone = computed(() =>
    this.topLeftLabel() && tones.includes(this.topLeftTone()) ? this.topLeftTone() : '',
  );

  readonly getInitials = (name: string): string => initialsOf(name, '—');
}
