import { Component, computed, input, output } from '@angular/core';

import type { HomeTexts } from '../../i18n/home.texts';

/** For users without a club or league: how to create one. */
@Component({
  selector: 'app-first-league',
  host: { class: 'page' },
  template: `
    <img class="banner" src="assets/brand/tovalo-banner.webp" alt="Tovalo" />
    <section class="card">
      <img class="icon" src="assets/brand/tovalo-club-icon.svg" alt="" />
      <div>
        <p class="eyebrow">{{ texts().startLabel }}</p>
        <h1 class="title">{{ texts().firstLeagueTitle }}</h1>
      </div>
      <p class="soft">{{ texts().firstLeagueBody }}</p>
      <ol>
        @for (step of steps(); track step) {
          <li>
            <span class="number numbers" aria-hidden="true">{{ $index + 1 }}</span>{{ step }}
          </li>
        }
      </ol>
      <button type="button" class="button" (click)="leagueWanted.emit()">{{ texts().createLeagueLabel }}</button>
    </section>
  `,
  styles: `
    .banner {
      width: 100%;
      border-radius: var(--corner-card);
      object-fit: cover;
    }

    .card {
      gap: var(--space-4);
      padding: var(--space-5);
    }

    .icon {
      width: 56px;
      height: 56px;
    }

    ol {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--space-3);
    }

    li {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      font-weight: var(--weight-strong);
    }

    .number {
      display: grid;
      place-items: center;
      flex: none;
      width: 32px;
      height: 32px;
      border-radius: 50%;
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-weight: var(--weight-title);
    }

    .button {
      justify-self: start;
    }

    @media (width <= 560px) {
      ol {
        grid-template-columns: minmax(0, 1fr);
      }

      .button {
        justify-self: stretch;
      }
    }
  `,
})
export class FirstLeagueComponent {
  readonly texts = input.required<HomeTexts>();
  readonly leagueWanted = output();

  protected readonly steps = computed(() => {
    const { createLeagueStep, invitePlayersStep, scheduleMatchesStep } = this.texts();
    return [createLeagueStep, invitePlayersStep, scheduleMatchesStep];
  });
}
