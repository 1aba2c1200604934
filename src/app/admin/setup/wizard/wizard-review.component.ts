import { Component, computed, inject, input, signal } from '@angular/core';

import { leagueNumbers, mostDivisions } from '../../../core/data/leagues/league-settings';
import type { LeagueSetupStatus } from '../../../core/data/leagues/league.record';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { personNameKey } from '../../../core/names/text-keys';
import { groupedBy } from '../../../core/tools/lists';
import { ListReadingComponent } from '../../pasted-list/list-reading.component';
import { PartnersNoticeComponent } from '../../shared/partners-notice.component';
import { LeagueSizeNoticeComponent } from '../../shared/league-size-notice.component';
import { leagueSizeTexts } from '../../shared/league-size.texts';
import { isPlayable, isSameSize, placesIn } from '../../../domain/season-changes/league-size.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import type { FixedText } from '../../../i18n/static-ui/phrases';
import { shownIn, textIn } from '../../../i18n/static-ui/translations';
import { MenuComponent, type MenuItem } from '../../../shared/layers/menu.component';
import { getDivisionName, type PlaceChosen, type SetupImportLine } from './import-players.rules';
import { courtNamesOf, naturalOr, sizeOf } from './wizard.rules';
import { wizardTexts } from './wizard.texts';
import type { WizardTopic } from './wizard.topic';

const statusLabels: Partial<Record<LeagueSetupStatus, FixedText>> = {
  players_imported: 'Falta completar as divisões',
  divisions_ready: 'Divisões completas',
};

interface PlayerShown extends SetupImportLine {
  readonly name: string;
  /** Whether another line has the same name. Their order tells who is meant, so neither line can go. */
  readonly isNamesake: boolean;
}

@Component({
  selector: 'app-wizard-review',
  imports: [LeagueSizeNoticeComponent, ListReadingComponent, MenuComponent, PartnersNoticeComponent, PhrasePipe],
  template: `
    @if (!wizard().isSent()) {
      @if (wizard().leftOutCount(); as leftOut) {
        <!-- The buttons below remove from the text what does not count. -->
        <app-list-reading
          [text]="wizard().fields().playersImportText"
          [hasSeveral]="true"
          (answered)="wizard().onSetupPlayersImportTextChange($event)"
        />
        @if (wayForNames() !== 'size') {
          <div class="notice">
            <p>{{ texts().unplaced(leftOut) }} {{ wizard().hasOtherDivisions() ? texts().divisionNames : '' }}</p>
            @if (wizard().unplacedCount() > 0) {
              <button
                type="button"
                class="button small"
                [class.quiet]="!wayForNames()"
                (click)="wizard().placePlayers()"
              >
                {{ texts().placeInOrder }}
              </button>
            }
          </div>
        }
      }
      <!-- A size for the other players would leave those of "Ouro" out. -->
      @if (!wizard().hasOtherDivisions() && wayForNames() !== 'order' && wizard().sizeAdvice(); as advice) {
        <app-league-size-notice
          [advice]="advice"
          (sizeWanted)="wizard().useSize($event)"
          (substitutesWanted)="wizard().useSize(advice.present)"
          (playersWanted)="wizard().goToStep('players')"
        >
          @if (wayForNames() === 'size') {
            <p>{{ texts().unplaced(wizard().leftOutCount()) }}</p>
          }
          @if (sizeToKeep(); as size) {
            <button type="button" class="button quiet small" (click)="wizard().placePlayers()">{{ size }}</button>
          }
        </app-league-size-notice>
      }
      @if (wizard().unevenAdvice(); as moves) {
        <div class="notice">
          <p>{{ moves }}</p>
          @if (wizard().canEvenOut()) {
            <button type="button" class="button quiet small" (click)="wizard().evenOut()">
              {{ texts().evenOut }}
            </button>
          }
        </div>
      }
    }
    <app-partners-notice [settings]="pairing()" />
    @if (!wizard().isSent()) {
      <p class="soft">{{ texts().who }}</p>
    }
    <ul>
      @for (place of places(); track place.label) {
        <li>
          <span class="soft small">{{ place.label }} · {{ place.players.length }}</span>
          @for (player of place.players; track player.lineNumber) {
            <button
              #button
              type="button"
              class="chip"
              aria-haspopup="menu"
              [disabled]="wizard().isSent()"
              (click)="changing.set({ player, button })"
            >
              {{ player.name }}
            </button>
          }
        </li>
      }
    </ul>
    @if (changing(); as change) {
      <app-menu
        [items]="waysFor(change.player)"
        [label]="change.player.name"
        [closeLabel]="'Fechar' | phrase"
        [button]="change.button"
        (chosen)="changing.set(undefined); $event.run()"
        (closed)="changing.set(undefined)"
      />
    }
    <dl>
      @for (fact of facts(); track fact[0]) {
        <div>
          <dt class="soft small">{{ fact[0] }}</dt>
          <dd>{{ fact[1] || (fact[2] | phrase) || '—' }}</dd>
        </div>
      }
    </dl>
    <div class="notice">
      <b>Importante</b>
      <p>
        A liga pode ser criada mesmo sem divisões completas. Mas a calendarização só pode iniciar quando todas as
        divisões tiverem o número certo de jogadores.
      </p>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-4);
    }

    dl,
    ul {
      display: grid;
      gap: var(--space-3);
    }

    dl {
      grid-template-columns: repeat(3, minmax(0, 1fr));
    }

    li,
    div:not(.notice) {
      overflow-wrap: anywhere;
      padding: var(--space-3) var(--space-4);
      border-radius: var(--corner-control);
      background: var(--ground);
    }

    li {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    li > span {
      flex-basis: 100%;
    }

    .chip {
      flex: 0 1 auto;
      min-width: 0;
      color: var(--ink);
      overflow-wrap: anywhere;
    }

    dl div:last-child {
      grid-column: 1 / -1;
    }

    div.notice button {
      margin-top: var(--space-2);
    }

    dd {
      font-size: var(--text-card);
      font-weight: var(--weight-card);
    }

    @media (width <= 900px) {
      dl {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }

      dd {
        font-size: var(--text-body);
      }
    }
  `,
})
export class WizardReviewComponent {
  readonly wizard = input.required<WizardTopic>();
  private readonly language = inject(AppLanguageService).language;
  protected readonly texts = computed(() => wizardTexts[this.language()]);
  /** Where names alone get their divisions: in the notice about the size of the league, or in the order of the list. */
  protected readonly wayForNames = computed(() => {
    if (!this.wizard().hasOnlyNames()) return undefined;
    const advice = this.wizard().sizeAdvice();
    const [best] = advice?.ways ?? [];
    if (!advice || !best) return 'order';
    // One to three names fill no league, so they are offered no size.
    const isOtherOffered = advice.smaller && !isSameSize(best.size, advice.present);
    return best.missing === 0 || isOtherOffered ? 'size' : 'order';
  });
  /** The button that keeps the size which the admin has chosen, if all names have room there. */
  protected readonly sizeToKeep = computed(() => {
    const { players = 0, present } = this.wizard().sizeAdvice() ?? {};
    const { keep, size } = leagueSizeTexts[this.language()];
    if (this.wayForNames() !== 'size' || !present || !isPlayable(present.playersPerDivision)) return undefined;
    return players <= placesIn(present) ? keep(size(present)) : undefined;
  });
  /** Who plays where, so that a misread line is seen before it is stored. */
  protected readonly places = computed(() => {
    const players = this.wizard().validImportPlayers();
    const namesakes = groupedBy(players, ({ displayName }) => personNameKey(displayName));
    const shown = players.map((line): PlayerShown => {
      const { displayName, nickname, email, meant } = line;
      const isNamesake = namesakes.get(personNameKey(displayName))!.length > 1;
      const name = [meant.person?.displayName ?? displayName, isNamesake && (nickname ?? email)];
      return { ...line, isNamesake, name: name.filter(Boolean).join(' · ') };
    });
    const text = (portuguese: string) => textIn(this.language(), portuguese);
    const placeOf = ({ isLeftOut, otherDivision, divisionLabel }: SetupImportLine): string => {
      if (otherDivision) return `${text('Fora da liga')} (${text(otherDivision)})`;
      return text(isLeftOut ? 'Sem divisão' : divisionLabel);
    };
    return [...groupedBy(shown, placeOf)]
      .map(([label, inPlace]) => ({
        label,
        number: inPlace[0]!.divisionNumber ?? mostDivisions + 1,
        players: inPlace,
      }))
      .sort((a, b) => a.number - b.number);
  });
  /** The player whose menu is open. */
  protected readonly changing = signal<{ readonly player: PlayerShown; readonly button: HTMLElement } | undefined>(
    undefined,
  );
  protected readonly pairing = computed(() => {
    const { playersPerDivision, roundsPerSeason } = this.wizard().fields();
    return { playersPerDivision: naturalOr(playersPerDivision, 1), roundsPerSeason: naturalOr(roundsPerSeason, 1) };
  });
  protected readonly facts = computed(
    (): readonly (readonly [caption: string, value: string | number, otherwise?: FixedText])[] => {
      const { fields, validImportPlayers, setupStatusPreview, sizeAdvice } = this.wizard();
      const { leagueName, clubName, divisionsCount, roundsPerSeason, courtNames } = fields();
      // Full divisions are not complete if their size can't be played.
      const status = sizeAdvice() ? 'players_imported' : setupStatusPreview();
      const phrase = (text: FixedText) => shownIn(this.language(), text);
      return [
        [phrase('Liga'), leagueName, 'Nova liga'],
        [phrase('Clube'), clubName],
        [phrase('Divisões'), divisionsCount ?? ''],
        [leagueNumbers.roundsPerSeason.caption[this.language()], roundsPerSeason ?? ''],
        [phrase('Jogadores importados'), String(validImportPlayers().length)],
        [phrase('Campos'), String(courtNamesOf(courtNames).length)],
        [phrase('Estado inicial'), '', statusLabels[status] ?? 'Em preparação'],
      ];
    },
  );

  protected waysFor(player: PlayerShown): readonly MenuItem[] {
    const { hasOnlyNames, hasOtherDivisions, fields, movePlayer, correctName, takeOff } = this.wizard();
    const { divisionsCount } = sizeOf(fields());
    // "Ouro", "Prata" and "Bronze" need three divisions, also if the league has two.
    const listed = this.places().filter(({ players: [first] }) => first!.divisionNumber ?? first!.otherDivision);
    const count = hasOtherDivisions() ? Math.max(divisionsCount, listed.length) : divisionsCount;
    const wayTo = (place: PlaceChosen, label: string): MenuItem => ({
      id: `${place}`,
      label: textIn(this.language(), label),
      run: () => movePlayer(player, place),
    });
    return [
      // Names alone get their divisions all at once.
      ...Array.from({ length: hasOnlyNames() ? 0 : count }, (_, index) => wayTo(index + 1, getDivisionName(index + 1))),
      wayTo('substitute', 'Suplente geral'),
      wayTo('outside', 'Fora da liga'),
      // The club knows the others by their own names.
      ...(player.isNamesake || player.meant.person
        ? []
        : [{ id: 'name', label: this.texts().correctName, run: () => correctName(player) }]),
      ...(player.isNamesake ? [] : [{ id: 'off', label: this.texts().takeOff, run: () => takeOff(player) }]),
    ];
  }
}
