/*
 * Shows up to four players as two teams, marks the winners, and opens a popover for one player at
 * a time. Pointer and focus events of a name call `hold` and `release`, which share one timer and
 * one current element. When the timer ends, `open` receives the player and the element, and the
 * template creates the popover from them. Without `language`, `hold` returns at once, and the
 * names can't be reached with the Tab key.
 */
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';

import type { AppLanguage } from '../../../core/language/app-language';
import type { TeamSide } from '../../../domain/matches/match-score.rules';
import { WinnerMarkComponent } from '../../../shared/winner-mark.component';
import type { MatchAvatarItem } from './match-avatars.rules';
import { PlayerPopoverComponent } from './player-popover.component';

const hoverDelayMs = 1000;

/** The two teams. With `language`, a player who is hovered or focused for a second shows their details. */
@Component({
  selector: 'app-match-players',
  imports: [PlayerPopoverComponent, WinnerMarkComponent],
  template: `
    @for (team of teams(); track $index) {
      <span class="team">
        @if ($index === 1) {
          <span class="soft small">vs</span>
        }
        @for (player of team; track $index) {
          <span
            #pill
            class="player"
            [class.own]="player.isCurrentUser"
            [attr.tabindex]="language() ? 0 : null"
            (pointerenter)="hold(player, pill)"
            (pointerleave)="release(pill)"
            (focus)="hold(player, pill)"
            (blur)="release(pill)"
          >
            <span class="bubble" aria-hidden="true" [title]="player.label" [style.background]="player.avatarBackground">
              {{ player.initials }}
            </span>
            <span class="one-line">{{ player.shortName }}</span>
          </span>
        }
        @if (winner() === ($first ? 'teamA' : 'teamB')) {
          <app-winner-mark />
        }
      </span>
    }
    @if (open(); as opened) {
      <app-player-popover [player]="opened.player" [beside]="opened.pill" [language]="language() ?? 'pt-PT'" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-2) var(--space-3);
      min-width: 0;
    }

    /* Without room for all, names wrap: they matter more than the winners' mark beside them. */
    .team {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-3);
      min-width: 0;
    }

    .player {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      min-width: 0;
      border-radius: var(--corner-round);
      font-weight: var(--weight-strong);
    }

    .bubble {
      display: grid;
      place-items: center;
      flex: none;
      width: 30px;
      height: 30px;
      border-radius: 50%;
      color: #fff;
      font-size: 11px;
      font-weight: var(--weight-card);
      text-shadow: 0 0 3px rgb(11 27 51 / 55%);
    }

    .own {
      color: var(--primary-deep);
    }

    .own .bubble {
      box-shadow:
        0 0 0 2px var(--surface),
        0 0 0 4px var(--primary-line);
    }
  `,
})
export class MatchPlayersComponent {
  /**
   * The name that has the pointer or the focus, set as soon as the wait begins, so before anything
   * is open.
   */
  private held: Element | undefined;
  /**
   * One timer for all names: whoever starts a new one must clear it first.
   */
  private waiting: ReturnType<typeof setTimeout> | undefined;

  /**
   * The order decides the teams: the first two are team A, the next two team B.
   */
  readonly players = input.required<readonly MatchAvatarItem[]>();
  readonly winner = input<TeamSide>();
  /** Language of the player details. They don't open without it. */
  readonly language = input<AppLanguage>();

  /**
   * Further players are ignored. With three players, the second team has one.
   */
  protected readonly teams = computed(() => [this.players().slice(0, 2), this.players().slice(2, 4)]);
  /**
   * Keeps the element with the player, as the popover computes its position from it.
   */
  protected readonly open = signal<{ readonly player: MatchAvatarItem; readonly pill: Element } | undefined>(undefined);

  constructor() {
    // Without this, the timer could still fire after the component is gone.
    inject(DestroyRef).onDestroy(() => clearTimeout(this.waiting));
  }

  protected hold(player: MatchAvatarItem, pill: Element): void {
    // Focusing a name that the pointer is already on, for example by a click, neither restarts the
    // wait nor closes the details.
    if (!this.language() || this.held === pill) return;
    clearTimeout(this.waiting);
    this.held = pill;
    // Closes the details of the previous name at once. The next ones get a new popover component,
    // which measures its place and shows itself when it is created.
    this.open.set(undefined);
    this.waiting = setTimeout(() => this.open.set({ player, pill }), hoverDelayMs);
  }

  /** The details stay open while the pointer or the focus is still on the player. */
  protected release(pill: Element): void {
    // Ignores a late event of a name that was already replaced: if A has the focus and the pointer
    // enters B, the blur of A must not close the details of B.
    if (this.held !== pill || pill.matches(':hover, :focus')) return;
    // Also cancels a wait that isn't over, so a pointer that just passes by opens nothing.
    clearTimeout(this.waiting);
    this.held = undefined;
    this.open.set(undefined);
  }
}
