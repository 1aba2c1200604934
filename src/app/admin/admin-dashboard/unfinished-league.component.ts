import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** Stands in a league's sections while nothing can be done there: it is still being stored, or that was cut off. */
@Component({
  selector: 'app-unfinished-league',
  template: `
    <section class="card state">
      <h2 class="card-title">Preparação por concluir</h2>
      <p>A gravação desta liga ficou a meio. Os jogadores ainda não a veem: conclui-a ou apaga-a.</p>
      @if (mayComplete()) {
        <button type="button" class="button" (click)="completionWanted.emit()">Concluir preparação</button>
      }
    </section>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnfinishedLeagueComponent {
  readonly mayComplete = input.required<boolean>();
  readonly completionWanted = output();
}
