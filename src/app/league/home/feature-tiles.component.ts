import { Component, computed, input, output } from '@angular/core';

import type { ActivitiesTopic } from './activities.topic';
import type { HomeWords } from './home-cards.texts';

/** Tiles that open friendly matches, lessons and broadcasts. */
@Component({
  selector: 'app-feature-tiles',
  host: { role: 'group', '[attr.aria-label]': 'words().shared.shortcutsLabel', '[class.flat]': '!icons()' },
  template: `
    @let texts = words().page;
    @let live = activities().hasLiveBroadcast();
    <button
      type="button"
      class="create"
      [attr.aria-disabled]="activities().cannotCreateMatch() || null"
      (click)="createOpened.emit()"
    >
      @if (icons()) {
        <span class="icon" aria-hidden="true">+</span>
      }
      <span>{{ texts.createMatch }}</span>
    </button>
    @if (!isArranged()) {
      @for (place of [2, 3, 4]; track place) {
        <span class="skeleton" aria-hidden="true"></span>
      }
    } @else {
      <button type="button" class="open-games" (click)="openGamesOpened.emit()">
        @if (icons()) {
          <span class="icon" aria-hidden="true">🎾</span>
        }
        <span>{{ texts.openGames }}</span>
      </button>
      <button type="button" class="training" (click)="trainingOpened.emit()">
        @if (icons()) {
          <span class="icon" aria-hidden="true">🎓</span>
        }
        <span>{{ texts.training }}</span>
      </button>
      @if (activities().showBroadcastsFeature() && !hidesBroadcasts()) {
        <button type="button" class="broadcasts" [class.live]="live" (click)="broadcastsOpened.emit()">
          @if (icons() || live) {
            <span class="icon" aria-hidden="true">{{ live ? '●' : '▶' }}</span>
          }
          <span>{{ live ? texts.liveNow : texts.broadcasts }}</span>
        </button>
      }
    }
  `,
  styles: `
    /* Two columns, or one if a tile would be narrower than this because of a large font size. */
    :host {
      --narrowest: 9em;

      container-type: inline-size;
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, max(var(--narrowest), 50% - var(--space-2))), 1fr));
      gap: var(--space-2);
    }

    .skeleton {
      min-height: 96px;
      border-radius: var(--corner-card);
    }

    /* The drawing is at the right, the text on a plain colour. A long word wraps below the icon. */
    button {
      display: flex;
      flex-wrap: wrap;
      align-items: flex-end;
      align-content: flex-end;
      gap: 0 var(--space-2);
      min-height: 96px;
      padding: var(--space-3) var(--space-4);
      border: 0;
      border-radius: var(--corner-card);
      background:
        linear-gradient(transparent 48%, var(--beside) 70%),
        var(--scene) right top / auto 100% no-repeat var(--beside);
      box-shadow: var(--shadow-card);
      color: #fff;
      font-size: min(var(--text-card), 4.4vw);
      font-weight: var(--weight-card);
      line-height: 1.2;
      text-align: left;
      transition: transform var(--time-control);
    }

    button:active {
      transform: scale(0.98);
    }

    /*
     * A disabled button fades after a delay, because the channels that allow matches load later. This is a transition,
     * because an animation would restart at each visit.
     */
    button[aria-disabled] {
      transform: none;
      filter: saturate(0.25);
      opacity: 0.7;
      transition:
        filter 300ms 2s,
        opacity 300ms 2s;
    }

    .create {
      --beside: var(--beside-day);
      --scene: url('/assets/home/home-friendly-v2.webp');
    }

    .open-games {
      --beside: var(--beside-golden);
      --scene: url('/assets/home/home-open-games-v1.webp');
    }

    .training {
      --beside: var(--beside-club);
      --scene: url('/assets/home/home-training-v1.webp');
    }

    .broadcasts {
      --beside: var(--beside-night);
      --scene: url('/assets/home/home-broadcasts-v2.webp');
    }

    /* If there are three tiles, the one for open games takes the second row. */
    .open-games:nth-last-child(2) {
      grid-column: 1 / -1;
      order: 1;
    }

    .live .icon {
      color: #ff8f87;
      animation: pulse 1.5s infinite;
    }

    @media (width >= 600px) {
      :host {
        --narrowest: 12em;
      }

      button {
        background: var(--scene) right top / auto 130% no-repeat var(--beside);
      }
    }

    /* One column has room for larger letters. */
    @container (width < calc(18em + 8px)) {
      button {
        font-size: min(var(--text-card), 8vw);
      }
    }

    /* Flat, to leave room for the first open task on the screen of a phone. */
    @media (width < 600px) {
      :host(.flat) :is(button, .skeleton) {
        min-height: 48px;
        border-radius: var(--corner-control);
      }

      :host(.flat) button {
        align-items: center;
        align-content: center;
        /* Two words that would reach the drawing wrap. */
        padding: var(--space-1) 44px var(--space-1) var(--space-3);
        line-height: 1.15;
        /* Shows the upper part of the drawing. */
        background: var(--scene) right top / auto 66px no-repeat var(--beside);
      }

      /* In half the width, "Entrenamientos" would reach the drawing, and can't wrap. */
      @container (width >= calc(18em + 8px)) {
        :host(.flat) button:lang(es) {
          font-size: min(var(--text-body), 3.9vw);
        }
      }
    }

    @media (width < 380px) {
      button {
        padding-inline: var(--space-3);
      }

      :host(.flat) button {
        padding-inline: var(--space-2) 32px;
        background-size: auto 50px;
      }
    }

    @keyframes pulse {
      50% {
        opacity: 0.35;
      }
    }
  `,
})
export class FeatureTilesComponent {
  readonly words = input.required<HomeWords>();
  readonly activities = input.required<ActivitiesTopic>();
  readonly icons = input(false);
  /** Whether to wait for missing data. If it takes too long, the page sets this to false and shows the known tiles. */
  readonly patient = input(true);
  readonly hidesBroadcasts = input(false);
  readonly createOpened = output();
  readonly openGamesOpened = output();
  readonly trainingOpened = output();
  readonly broadcastsOpened = output();

  /** False until it is known whether there are broadcasts, because the layout depends on them. */
  protected readonly isArranged = computed(
    () => !this.patient() || this.activities().showBroadcastsFeature() !== undefined,
  );
}
