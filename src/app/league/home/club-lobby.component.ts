import { Component, computed, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chatbubblesOutline } from 'ionicons/icons';

import { failureOf, known, type Answer } from '../../core/data/live-records';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { AdminWorkService } from '../../shared/admin-work/admin-work.service';
import { PersonComponent } from '../../shared/person.component';
import type { ActivitiesTopic } from './activities.topic';
import { FeatureTilesComponent } from './feature-tiles.component';
import { cardKindOf, shownSlot, type HomeMatchCardItem } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';
import { LoadingPlaceComponent } from './loading-place.component';

/** The home page of a club without leagues. */
@Component({
  selector: 'app-club-lobby',
  imports: [FeatureTilesComponent, IonIcon, LoadFailedComponent, LoadingPlaceComponent, PersonComponent, RouterLink],
  host: { class: 'page' },
  templateUrl: './club-lobby.component.html',
  styleUrl: './club-lobby.component.css',
})
export class ClubLobbyComponent {
  readonly words = input.required<HomeWords>();
  readonly clubName = input.required<string>();
  readonly playerName = input.required<string>();
  readonly isWoman = input(false);
  readonly unreadMessages = input.required<Answer<number>>();
  readonly activities = input.required<ActivitiesTopic>();
  /** Why the user can't create a match, if they can't. */
  readonly whyNoMatch = input<string>();
  readonly createOpened = output();
  readonly openGamesOpened = output();
  readonly trainingOpened = output();
  readonly broadcastsOpened = output();
  readonly cardOpened = output<HomeMatchCardItem>();

  private readonly work = inject(AdminWorkService);
  /** The number of people who wait for this admin to let them into the club. */
  protected readonly joinRequests = computed(() => this.work.counts().players ?? 0);
  protected readonly unreadCount = computed(() => known(this.unreadMessages()));
  protected readonly whyNotLoaded = computed(() => failureOf(this.unreadMessages()));
  protected readonly chatIcon = chatbubblesOutline;
  protected readonly kindOf = cardKindOf;
  protected readonly shownSlot = shownSlot;
}
