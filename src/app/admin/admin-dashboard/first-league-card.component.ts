import { Component, output } from '@angular/core';

/** Welcomes the admin of a club without leagues, and shows the next steps. */
@Component({
  selector: 'app-first-league-card',
  template: `
    <section class="card">
      <img src="assets/brand/tovalo-login-logo.png" alt="Tovalo" width="72" height="72" />
      <p class="eyebrow">Primeira liga</p>
      <h1 class="title">Bem-vindo ao jogo!</h1>
      <p class="soft">
        Estás a um passo de levar a gestão das tuas ligas de padel para um nível profissional. Para desbloqueares o
        painel completo, a gestão de jogadores, calendários e resultados automáticos, só precisas de dar o serviço de
        saída.
      </p>
      <ol>
        <li><b>1</b><span>Criar liga</span></li>
        <li><b>2</b><span>Importar jogadores</span></li>
        <li><b>3</b><span>Gerar calendário</span></li>
      </ol>
      <button type="button" class="button" (click)="leagueWanted.emit()">Criar Liga</button>
      <button type="button" class="button link" (click)="trainingWanted.emit()">Gerir aulas do clube</button>
    </section>
  `,
  styles: `
    .card {
      justify-items: center;
      padding: var(--space-5) var(--space-4) var(--space-4);
      text-align: center;
    }

    .soft {
      max-width: 52ch;
    }

    ol {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      gap: var(--space-2) var(--space-4);
      padding: var(--space-2) 0;
    }

    li {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      font-weight: var(--weight-strong);
    }

    b {
      display: grid;
      place-items: center;
      width: 28px;
      height: 28px;
      border-radius: var(--corner-round);
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-weight: var(--weight-title);
    }

    .button:not(.link) {
      width: min(100%, 320px);
    }
  `,
})
export class FirstLeagueCardComponent {
  readonly leagueWanted = output();
  readonly trainingWanted = output();
}
