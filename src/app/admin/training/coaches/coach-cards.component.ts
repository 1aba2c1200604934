import { Component, input } from '@angular/core';

import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { PersonComponent } from '../../../shared/person.component';
import type { TrainingSectionTopic } from '../training-section.topic';
import type { CoachEditorTopic } from './coach-editor.topic';
import type { UnavailabilityTopic } from './unavailability.topic';
import { ShowAllComponent } from '../../../shared/show-all.component';

const tones = { active: 'good', draft: 'warn', archived: 'plain' } as const;

@Component({
  selector: 'app-coach-cards',
  imports: [PhrasePipe, PersonComponent, ShowAllComponent],
  template: `
    @for (coach of section().coaches(); track coach.id) {
      @let archived = coach.status === 'archived';
      <article class="card" [class.archived]="archived">
        <app-person
          [name]="coach.name"
          [initials]="section().getCoachInitials(coach.name)"
          [photoUrl]="coach.photoUrl"
          [size]="84"
        />
        <div class="words">
          <h2>
            <span>{{ coach.name }}</span>
            <span class="pill" [class]="tones[coach.status]">{{ section().getStatusLabel(coach.status) }}</span>
          </h2>
          <p class="description" translate="no">{{ coach.description }}</p>
          <p class="small soft numbers">
            {{ '{0} turma(s) associada(s)' | phrase: section().getGroupsForCoachCount(coach.id) }}
          </p>
        </div>
        <div class="actions">
          <button
            type="button"
            class="act"
            [disabled]="archived"
            (click)="unavailability().openCoachUnavailability(coach)"
          >
            Indisponibilidade
          </button>
          <button type="button" class="act" [disabled]="archived" (click)="editor().editCoach(coach)">Editar</button>
          <button type="button" class="act" [disabled]="archived" (click)="editor().archiveCoach(coach)">
            Arquivar
          </button>
        </div>
      </article>
    } @empty {
      <section class="card state">
        <h2 class="card-title">Ainda não existem treinadores</h2>
        <p>Adiciona o primeiro perfil com descrição e disponibilidade semanal.</p>
      </section>
    }
    <app-show-all [count]="section().coaches().length" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(380px, 100%), 1fr));
      gap: var(--card-gap);
    }

    article {
      grid-template-columns: auto minmax(0, 1fr);
      align-items: start;
      gap: var(--space-3) var(--space-4);
    }

    .archived .words,
    .archived app-person {
      opacity: 0.6;
    }

    h2 {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 2px var(--space-2);
      font-size: var(--text-card);
      font-weight: var(--weight-card);
      overflow-wrap: anywhere;
    }

    .description {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
      color: var(--ink-soft);
    }

    .actions {
      grid-column: 1 / -1;
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: var(--space-2);
    }

    .state {
      grid-column: 1 / -1;
    }
  `,
})
export class CoachCardsComponent {
  readonly section = input.required<TrainingSectionTopic>();
  readonly editor = input.required<CoachEditorTopic>();
  readonly unavailability = input.required<UnavailabilityTopic>();
  protected readonly tones = tones;
}
