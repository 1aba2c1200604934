import { booleanAttribute, Component, input } from '@angular/core';

import type { ClassificationLevel, ClassificationTopic } from './classification.topic';

/** League, season, division and round. Each is enabled once the one above it is selected. */
@Component({
  selector: 'app-classification-fields',
  template: `
    @let chosen = place().chosen();
    <label class="field">
      <span class="label">Liga</span>
      <select class="input" (change)="choose('leagueId', $event)">
        <option value="" [selected]="!chosen.leagueId">Conteúdo geral do clube</option>
        @for (league of place().leagues(); track league.id) {
          <option [value]="league.id" [selected]="league.id === chosen.leagueId">
            {{ league.name }}
          </option>
        }
      </select>
    </label>
    <label class="field">
      <span class="label">Época</span>
      <select class="input" [disabled]="!chosen.leagueId" (change)="choose('seasonId', $event)">
        <option value="" [selected]="!chosen.seasonId">Sem época</option>
        @for (season of place().seasons(); track season.id) {
          <option [value]="season.id" [selected]="season.id === chosen.seasonId">{{ season.name }}</option>
        }
      </select>
    </label>
    <label class="field">
      <span class="label">Divisão</span>
      <select class="input" [disabled]="!chosen.seasonId" (change)="choose('divisionId', $event)">
        <option value="" [selected]="!chosen.divisionId">Por classificar</option>
        @for (division of place().divisions(); track division.id) {
          <option [value]="division.id" [selected]="division.id === chosen.divisionId">{{ division.name }}</option>
        }
      </select>
    </label>
    <label class="field">
      <span class="label">Jornada</span>
      <select class="input" [disabled]="!chosen.divisionId" (change)="choose('roundId', $event)">
        <option value="" [selected]="!chosen.roundId">Sem jornada</option>
        @for (round of place().rounds(); track round.id) {
          <option [value]="round.id" [selected]="round.id === chosen.roundId">{{ round.name }}</option>
        }
      </select>
    </label>
    @if (withMatch()) {
      <label class="field match">
        <span class="label">Jogo (opcional)</span>
        <select class="input" [disabled]="!chosen.divisionId" (change)="choose('matchId', $event)">
          <option value="" [selected]="!chosen.matchId">Sem jogo associado</option>
          @for (match of place().matches(); track match.id) {
            <option [value]="match.id" [selected]="match.id === chosen.matchId">
              {{ place().getMatchLabel(match.id) }}
            </option>
          }
        </select>
      </label>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(240px, 100%), 1fr));
      gap: var(--space-3) var(--space-4);
    }

    .match {
      grid-column: 1 / -1;
    }
  `,
})
export class ClassificationFieldsComponent {
  readonly place = input.required<ClassificationTopic>();
  readonly withMatch = input(false, { transform: booleanAttribute });

  protected choose(level: ClassificationLevel, { target }: Event): void {
    this.place().choose(level, (target as HTMLSelectElement).value);
  }
}
