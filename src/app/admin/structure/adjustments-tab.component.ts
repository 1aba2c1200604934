import { afterNextRender, Component, computed, ElementRef, inject, Injector, input } from '@angular/core';

import {
  adjustmentTriggers,
  longestSettingText,
  mostSettingItems,
} from '../../core/data/leagues/league-structure.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { FieldComponent, limitHint } from '../../shared/field.component';
import { ValueDirective } from '../../shared/value.directive';
import { SwitchComponent } from '../shared/switch.component';
import { RuleFieldComponent } from './rule-field.component';
import { isManualAdjustmentTrigger, triggerOf } from './structure-edits.rules';
import type { StructureTexts } from './structure.texts';
import type { WorkingCopyTopic } from './working-copy.topic';

/** Rules for bonus and penalty points. */
@Component({
  selector: 'app-adjustments-tab',
  imports: [FieldComponent, RuleFieldComponent, SwitchComponent, ValueDirective],
  templateUrl: './adjustments-tab.component.html',
  styleUrl: './structure-tab.css',
  styles: `
    .rule {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: var(--space-3) var(--space-4);
    }

    .head,
    .whole {
      grid-column: 1 / -1;
    }

    .pills {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
      margin-top: var(--space-1);
    }

    .head > .actions {
      display: flex;
      flex: none;
      align-items: center;
      gap: var(--space-2);
    }

    .actions > .act {
      min-height: 44px;
    }

    @media (width <= 720px) {
      .rule {
        grid-template-columns: minmax(0, 1fr);
      }
    }
  `,
})
export class AdjustmentsTabComponent {
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  readonly copy = input.required<WorkingCopyTopic>();
  readonly texts = input.required<StructureTexts>();

  protected readonly languages = inject(AppLanguageService);
  protected readonly limitHint = limitHint;
  protected readonly longestSettingText = longestSettingText;
  protected readonly isFull = computed(
    () => this.copy().currentStructureSettings().adjustmentRules.length >= mostSettingItems,
  );
  protected readonly isManualAdjustmentTrigger = isManualAdjustmentTrigger;
  protected readonly triggers = computed(() =>
    adjustmentTriggers.map((trigger) => ({ id: trigger, label: this.adjustmentTriggerLabel(trigger) })),
  );

  /** Adds a rule and focuses it, because the end of the list may not be visible. */
  protected addRule(): void {
    this.copy().addAdjustmentRule();
    const names = () => this.element.querySelectorAll<HTMLElement>('.rule > app-field:first-of-type input');
    afterNextRender(() => [...names()].at(-1)?.focus(), { injector: this.injector });
  }

  adjustmentTriggerLabel(trigger: string): string {
    return this.texts().triggers[triggerOf(trigger) ?? 'custom'];
  }

  adjustmentRuleModeLabel(trigger: string): string {
    return isManualAdjustmentTrigger(trigger) ? this.texts().manual : this.texts().automatic;
  }
}
