import { Component, computed, input, output } from '@angular/core';

import { LayerDirective } from '../../../shared/layers/layer.directive';
import { LoadFailedComponent } from '../../../shared/load-failed.component';
import { PersonComponent } from '../../../shared/person.component';
import { clock } from '../../../core/tools/clock';
import { writtenStartOf } from '../../../core/data/matches/friendly-match.record';
import type { ActivitiesTopic } from '../activities.topic';
import { LoadingPlaceComponent } from '../loading-place.component';
import { friendlyTypeLabel, playerPreview } from '../home-cards.rules';
import type { HomeWords } from '../home-cards.texts';
import { openGamesPeriods, openGameTime } from './open-games.rules';
import type { OpenGamesTopic } from './open-games.topic';

@Component({
  selector: 'app-open-games-modal',
  imports: [LayerDirective, LoadFailedComponent, LoadingPlaceComponent, PersonComponent],
  templateUrl: './open-games-modal.component.html',
  styleUrl: './open-games-modal.component.css',
})
export class OpenGamesModalComponent {
  readonly games = input.required<OpenGamesTopic>();
  readonly activities = input.required<ActivitiesTopic>();
  readonly words = input.required<HomeWords>();
  readonly createWanted = output();

  protected readonly periods = openGamesPeriods;

  protected readonly entries = computed(() => {
    const { language, page } = this.words();
    return this.games()
      .filteredOpenGames()
      .map((entry) => {
        const { id, type, level, participants, capacity } = entry.match;
        return {
          entry,
          id,
          type,
          typeLabel: friendlyTypeLabel(entry.match, page),
          level: level.toUpperCase(),
          time: openGameTime(writtenStartOf(entry.match), clock.now(), language, page),
          fill: `${participants.length}/${capacity}`,
          fillPercent: Math.min(100, (participants.length * 100) / capacity),
          places: Array.from({ length: capacity }, (_, place) => {
            const player = participants[place];
            return player
              ? { ...playerPreview(player.displayName, player), taken: true }
              : {
                  name: page.emptyPlace(place + 1),
                  initials: '+',
                  userId: undefined,
                  avatarUrl: undefined,
                  taken: false,
                };
          }),
        };
      });
  });
}
