import { Component, computed, input } from '@angular/core';

import { mostSettingItems } from '../../core/data/leagues/league-structure.record';
import { FieldComponent } from '../../shared/field.component';
import { SwitchComponent } from '../shared/switch.component';
import type { StructureTexts } from './structure.texts';
import type { WorkingCopyTopic } from './working-copy.topic';

@Component({
  selector: 'app-courts-tab',
  imports: [FieldComponent, SwitchComponent],
  template: `
    @let words = texts();
    @if (courts().length > 0) {
      <div class="head">
        <div>
          <h2 class="card-title">{{ words.structureCourtsTitle }}</h2>
          <p class="soft">Define os campos disponíveis para esta liga.</p>
        </div>
        <button type="button" class="button quiet small" [disabled]="isFull()" (click)="copy().addCourt()">
          {{ words.structureAddCourtLabel }}
        </button>
      </div>
      @for (court of courts(); track court.id) {
        <div class="item court">
          <app-field
            [label]="words.structureCourtNameLabel"
            [placeholder]="words.structureCourtNamePlaceholder"
            [value]="court.name"
            (input)="copy().updateCourtName(court.id, $event)"
          />
          <app-switch
            [bare]="true"
            [label]="court.name || words.structureCourtNameLabel"
            [state]="court.active ? words.structureEnabledLabel : words.structureDisabledLabel"
            [title]="getStructureCourtToggleAriaLabel(court.active)"
            [value]="court.active"
            (chosen)="copy().toggleCourt(court.id)"
          />
          <button type="button" class="act bad" (click)="copy().removeCourt(court.id)">
            {{ words.structureRemoveLabel }}
          </button>
        </div>
      }
    } @else {
      <div class="state">
        <h2 class="card-title">{{ words.structureNoCourtsTitle }}</h2>
        <p>{{ words.structureNoCourtsBody }}</p>
        <button type="button" class="button quiet" (click)="copy().addCourt()">
          {{ words.structureAddFirstCourtLabel }}
        </button>
      </div>
    }
  `,
  styleUrl: './structure-tab.css',
  styles: `
    .court {
      display: flex;
      flex-wrap: wrap;
      align-items: flex-end;
      gap: var(--space-2);
    }

    .court app-field {
      flex: 1 1 240px;
      min-width: 0;
    }

    .court > button {
      min-height: 48px;
    }

    @media (width <= 720px) {
      .court app-field {
        flex-basis: 100%;
      }
    }
  `,
})
export class CourtsTabComponent {
  readonly copy = input.required<WorkingCopyTopic>();
  readonly texts = input.required<StructureTexts>();

  protected readonly courts = computed(() =>
    [...this.copy().currentStructureSettings().courts].sort((a, b) => a.order - b.order),
  );

  protected readonly isFull = computed(() => this.courts().length >= mostSettingItems);

  getStructureCourtToggleAriaLabel(active: boolean): string {
    return active ? this.texts().disableCourt : this.texts().enableCourt;
  }
}
