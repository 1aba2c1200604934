import { Component, computed, input, output } from '@angular/core';

import { initialsOf } from '../../../core/names/initials';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { isDisabledPlace } from '../../../core/data/competition/taken-places.rules';
import { besideNickname } from '../../../core/names/alike-names.rules';
import { PersonComponent } from '../../../shared/person.component';
import type { PlayersHost } from '../players-host';
import { MoveMenuComponent } from './move-menu.component';
import type { DivisionRosterCard } from './roster-cards.rules';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterMovesTopic } from './roster-moves.topic';
import { rosterTexts } from './roster.texts';

const previewed = 4;

/** A division with its players, and a menu to move each of them. */
@Component({
  selector: 'app-division-card',
  imports: [MoveMenuComponent, PersonComponent],
  templateUrl: './division-card.component.html',
  styleUrl: './division-card.component.css',
})
export class DivisionCardComponent {
  readonly host = input.required<PlayersHost>();
  readonly lists = input.required<RosterListsTopic>();
  readonly moves = input.required<RosterMovesTopic>();
  readonly card = input.required<DivisionRosterCard>();
  /** During a search, the players of the division who match. */
  readonly found = input<readonly DivisionMember[]>();
  readonly opened = output<DivisionMember>();

  protected readonly labels = computed(() => this.host().labels());
  protected readonly texts = computed(() => rosterTexts[this.host().language()]);
  protected readonly isExpanded = computed(() => this.lists().isDivisionRosterExpanded(this.card().id));
  protected readonly hasMore = computed(() => this.card().members.length > previewed);

  protected readonly players = computed(() => {
    const { members } = this.card();
    const shown = this.found() ?? (this.isExpanded() ? members : members.slice(0, previewed));
    return shown.map((member) => {
      const { nickname, email = '' } = member;
      const called = this.lists().calledInDivision(member);
      const name = besideNickname(called, nickname);
      return {
        member,
        called,
        initials: initialsOf(member.displayName, 'P'),
        name: nickname || name,
        line: nickname ? name : email,
        isDisabled: isDisabledPlace(member),
        places: member.seasonPlaceholder ? undefined : this.moves().placesForMember(member),
        left: this.host().rights.canMovePlayers() ? this.moves().getReplacedMember(member) : undefined,
      };
    });
  });
}
