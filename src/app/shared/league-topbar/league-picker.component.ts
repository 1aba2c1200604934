import { Component, input } from '@angular/core';

import type { LeaguePickerTopic } from './league-picker.topic';
import type { LeaguePickerOption } from './league-topbar.rules';
import type { LeagueTopbarTexts } from './league-topbar.texts';
import { LayerDirective } from '../layers/layer.directive';
import { LogoComponent } from '../logo.component';

@Component({
  selector: 'app-league-picker',
  imports: [LayerDirective, LogoComponent],
  template: `
    <dialog class="sheet" aria-labelledby="league-picker-title" [appLayer]="true" (closed)="picker().closePicker()">
      <h2 class="card-title" id="league-picker-title">{{ texts().pickerTitle }}</h2>
      @for (group of picker().groups(); track $index) {
        @if (group.clubOption; as option) {
          <button
            type="button"
            class="option club"
            [attr.aria-current]="option.active || null"
            (click)="choose(option)"
          >
            <app-logo [initials]="group.logoLabel" [url]="group.logoUrl" />
            <span class="names">
              <strong>{{ group.clubName }}</strong>
              <span class="small soft">{{ texts().clubWithoutLeagues }}</span>
            </span>
            @if (option.active) {
              <span class="pill">{{ texts().current }}</span>
            }
          </button>
        } @else {
          <div role="group" [attr.aria-label]="group.clubName || null">
            @if (group.clubName) {
              <p class="club-name">
                <app-logo [initials]="group.logoLabel" [url]="group.logoUrl" />
                <span class="names">{{ group.clubName }}</span>
              </p>
            }
            @for (option of group.leagueOptions; track option.id) {
              <button type="button" class="option" [attr.aria-current]="option.active || null" (click)="choose(option)">
                @if (group.clubName) {
                  <span class="branch" aria-hidden="true">—</span>
                }
                <span class="names">{{ option.leagueName }}</span>
                @if (option.active) {
                  <span class="pill">{{ texts().current }}</span>
                }
              </button>
            }
          </div>
        }
      }
    </dialog>
  `,
  styles: `
    .sheet {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      /* Otherwise, WebKit stretches the rows to the greatest height. */
      align-content: start;
      gap: var(--space-2);
      box-sizing: border-box;
      width: min(340px, 100vw - 24px);
      max-height: min(520px, 100dvh - 120px);
      margin: calc(env(safe-area-inset-top) + 76px) auto 0;
      padding: var(--space-4) var(--space-3) var(--space-3);
      border: 0;
      color: var(--ink);
      overflow-y: auto;
      overscroll-behavior: contain;
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
      animation: drop 190ms ease-out;
    }

    h2 {
      padding: 0 var(--space-2);
    }

    .club-name,
    .option {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-1) var(--space-3);
      min-height: 48px;
      padding: var(--space-1) var(--space-2);
    }

    .club-name {
      --logo-size: 30px;
      color: var(--ink-soft);
      font-size: var(--text-tiny);
      font-weight: var(--weight-card);
      letter-spacing: 0.05em;
      text-transform: uppercase;
    }

    .option {
      box-sizing: border-box;
      width: 100%;
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    .option.club {
      min-height: 56px;
    }

    .option[aria-current] {
      background: var(--primary-wash);
    }

    .option .pill {
      background: var(--surface);
    }

    .names {
      display: grid;
      flex: 1;
      min-width: min-content;
      line-height: 1.25;
    }

    .branch {
      width: 30px;
      color: var(--ink-faint);
      text-align: center;
    }

    @media (width <= 560px) {
      .sheet {
        width: min(326px, 100vw - 22px);
        margin-top: calc(env(safe-area-inset-top) + 72px);
      }
    }

    @keyframes drop {
      from {
        opacity: 0;
        transform: translateY(-8px);
      }
    }
  `,
})
export class LeaguePickerComponent {
  readonly picker = input.required<LeaguePickerTopic>();
  readonly texts = input.required<LeagueTopbarTexts>();

  protected choose(option: LeaguePickerOption): void {
    void this.picker().selectOption(option);
  }
}
