import { Component, input } from '@angular/core';

import { PersonComponent } from '../../shared/person.component';
import type { MatchImpactTopic } from './match-impact.topic';

/** The points that the match brings each player. */
@Component({
  selector: 'app-impact-card',
  imports: [PersonComponent],
  host: { class: 'card' },
  template: `
    <div>
      <h2 class="card-title">{{ heading() }}</h2>
      <p class="soft small">{{ impact().subtitle() }}</p>
    </div>
    <ul>
      @for (row of impact().rows(); track row.id) {
        <li [class.zero]="row.isZero" [class.special]="row.isSpecial">
          <app-person
            [name]="row.name"
            [userId]="row.userId"
            [initials]="row.initials"
            [photoUrl]="row.avatarUrl"
            [size]="38"
          />
          <div class="about">
            <p class="who">
              <strong>{{ row.name }}</strong>
              <span class="pill" [class]="row.isSpecial ? 'warn' : 'plain'">{{ row.role }}</span>
            </p>
            <p class="soft small numbers">{{ row.breakdown }}</p>
            <p class="soft small numbers">{{ row.games }}</p>
            @if (row.note; as note) {
              <p class="small">{{ note }}</p>
            }
          </div>
          <strong class="total numbers">{{ row.total }}</strong>
        </li>
      }
    </ul>
  `,
  styles: `
    li {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto;
      gap: var(--space-3);
      align-items: center;
      padding: var(--space-3) 0;
    }

    li + li {
      border-top: 1px solid var(--line);
    }

    li:last-child {
      padding-bottom: 0;
    }

    /* Large font size: the points below the player. */
    @container (width < 15em) {
      li {
        grid-template-columns: minmax(0, 1fr);
        gap: var(--space-1);
      }
    }

    .who {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-1) var(--space-2);
      align-items: center;
    }

    .who strong {
      overflow-wrap: anywhere;
    }

    .total {
      color: var(--good);
      font-size: var(--text-card);
      font-weight: var(--weight-card);
      white-space: nowrap;
    }

    .zero .total {
      color: var(--warn);
    }

    .zero app-person {
      opacity: 0.65;
    }

    .special {
      margin: 0 calc(-1 * var(--space-3));
      padding: var(--space-3);
      border-radius: var(--corner-control);
      background: var(--warn-wash);
    }
  `,
})
export class ImpactCardComponent {
  readonly heading = input.required<string>();
  readonly impact = input.required<MatchImpactTopic>();
}
