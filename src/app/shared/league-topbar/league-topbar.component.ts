import { Component, computed, inject, input, output } from '@angular/core';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { clubInitials } from '../../core/names/initials';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { pageLanguage } from '../../i18n/page-language';
import { LeaguePickerComponent } from './league-picker.component';
import { leaguePickerTopic, type LeagueTopbarChange } from './league-picker.topic';
import { getClubNameForLeague, getSelectedLogoCandidate, type OpenContext } from './league-topbar.rules';
import { leagueTopbarTexts } from './league-topbar.texts';
import { LogoComponent } from '../logo.component';
import { selectedLogoTopic } from '../selected-logo.topic';

/** The header of the player's pages: the selected league, and a menu to switch to another one. */
@Component({
  selector: 'app-league-topbar',
  imports: [IonToolbar, LeaguePickerComponent, LogoComponent],
  template: `
    @if (selectedLeague() || selectedClub()) {
      @let canSwitch = picker.canSwitchLeague();
      <!-- Not an ion-header, which always has the role "banner". -->
      <header [attr.role]="isInContent() ? 'none' : null">
        <ion-toolbar>
          <div class="bar" [class.static]="!canSwitch">
            <button
              type="button"
              class="logo"
              [attr.aria-label]="texts().pickerTitle"
              [attr.aria-disabled]="!canSwitch || null"
              (click)="picker.togglePicker($event)"
            >
              <app-logo
                [initials]="getSelectedLeagueLogoLabel()"
                [url]="logo.url()"
                [alt]="getSelectedClubLabel()"
                (failed)="logo.handleSelectedLogoLoadError()"
              />
            </button>
            <button
              type="button"
              class="switcher"
              [attr.aria-expanded]="canSwitch ? picker.open() : null"
              [attr.aria-disabled]="!canSwitch || null"
              (click)="picker.togglePicker($event)"
            >
              <span class="one-line">{{ getSelectedContextLabel() }}</span>
              @if (canSwitch) {
                <!-- An SVG, since the fonts lack this character, and some phones show it as an emoji. -->
                <svg class="mark" viewBox="0 0 16 10" aria-hidden="true" [class.turned]="picker.open()">
                  <path d="M1 5h14M4.5 1.5 1 5l3.5 3.5m7-7L15 5l-3.5 3.5" />
                </svg>
              }
            </button>
          </div>
        </ion-toolbar>
      </header>
      @if (picker.open()) {
        <app-league-picker [picker]="picker" [texts]="texts()" />
      }
    }
  `,
  styles: `
    :host {
      --bar-height: 74px;
      --logo-size: 52px;
      display: contents;
    }

    header {
      position: relative;
      z-index: 10;
    }

    ion-toolbar {
      padding-top: var(--ion-safe-area-top, 0);
      --border-width: 0 0 0.55px;
      --min-height: var(--bar-height);
      --padding-top: 0;
      --padding-bottom: 0;
      --padding-start: 0;
      --padding-end: 0;
    }

    /* The third column is as wide as the logo, which centres the name. */
    .bar {
      display: grid;
      grid-template-columns: var(--logo-size) minmax(0, 1fr) var(--logo-size);
      align-items: center;
      gap: var(--space-3);
      box-sizing: border-box;
      height: var(--bar-height);
      /* Aligned with the cards of the page. */
      padding: 0 max(var(--page-side), (100% - var(--frame-width)) / 2 + var(--page-side));
    }

    button {
      padding: 0;
      border: 0;
      background: transparent;
    }

    .static button {
      cursor: default;
    }

    .logo {
      display: grid;
      border-radius: 28%;
    }

    .switcher {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--space-2);
      min-width: 0;
      min-height: 44px;
      border-radius: var(--corner-control);
      font-size: 16px;
      font-weight: var(--weight-card);
    }

    .mark {
      flex: none;
      width: 16px;
      fill: none;
      stroke: var(--ink-soft);
      stroke-width: 1.5;
      stroke-linecap: round;
      stroke-linejoin: round;
      transition: transform 180ms;
    }

    .mark.turned {
      transform: rotate(90deg);
    }

    @media (width <= 560px) {
      :host {
        --bar-height: 70px;
        --logo-size: 48px;
      }
    }
  `,
})
export class LeagueTopbarComponent {
  /** Inside the content of a page, the header must not be a banner. */
  readonly isInContent = input(false);
  readonly leagueChanged = output<LeagueTopbarChange>();

  private readonly clubs = inject(ClubContextService);
  private readonly leagues = inject(LeagueContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly context = computed((): OpenContext => ({
    club: this.selectedClub(),
    league: this.selectedLeague(),
    clubs: this.clubs.availableClubs(),
    leagues: this.leagues.availableLeagues(),
  }));

  protected readonly selectedClub = this.clubs.selectedClub;
  protected readonly selectedLeague = this.leagues.selectedLeague;
  protected readonly texts = computed(
    () => leagueTopbarTexts[pageLanguage(this.currentUser()?.language, this.selectedLeague()?.defaultLanguage)],
  );

  protected readonly picker = leaguePickerTopic(this.context, (change) => this.leagueChanged.emit(change));
  protected readonly logo = selectedLogoTopic(computed(() => getSelectedLogoCandidate(this.context())));

  protected readonly getSelectedClubLabel = computed(() => this.selectedClub()?.name || this.texts().club);
  protected readonly getSelectedContextLabel = computed(
    () => this.selectedLeague()?.name || this.getSelectedClubLabel(),
  );
  protected readonly getSelectedLeagueLogoLabel = computed(() => {
    const league = this.selectedLeague();
    const clubName = this.selectedClub()?.name ?? (league ? getClubNameForLeague(league) : '');
    return clubInitials(clubName || this.getSelectedContextLabel());
  });
}
