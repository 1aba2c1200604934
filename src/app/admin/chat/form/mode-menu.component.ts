import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDownOutline } from 'ionicons/icons';

import type { ModeOption } from '../channels/channel-rights.rules';

let menus = 0;

/** Shows the selected option, and opens the others below it. */
@Component({
  selector: 'app-mode-menu',
  imports: [IonIcon],
  template: `
    <span class="label" [id]="id">{{ label() }}</span>
    <button
      type="button"
      class="input"
      [id]="id + '-value'"
      [attr.aria-labelledby]="id + ' ' + id + '-value'"
      [attr.aria-expanded]="open()"
      [disabled]="disabled()"
      (click)="toggled.emit()"
    >
      {{ current() }} <ion-icon [icon]="icon" aria-hidden="true" />
    </button>
    @if (open() && !disabled()) {
      <div role="group" [attr.aria-labelledby]="id">
        @for (option of options(); track option.value) {
          @let active = option.value === value();
          <button type="button" [attr.aria-pressed]="active" (click)="chosen.emit(option.value)">
            <span class="mark" aria-hidden="true">{{ active ? '✓' : '' }}</span> {{ option.label }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: 6px;
    }

    .label {
      font-size: var(--text-small);
      font-weight: var(--weight-strong);
    }

    .input {
      display: flex;
      align-items: center;
      justify-content: space-between;
      text-align: left;
    }

    ion-icon {
      flex: none;
      color: var(--ink-soft);
    }

    .input:disabled {
      background: var(--ground);
      color: var(--ink-soft);
      cursor: default;
    }

    [role='group'] {
      display: grid;
      padding: var(--space-1);
      border: 1px solid var(--line);
      border-radius: var(--corner-control);
      background: var(--surface);
    }

    [role='group'] button {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-height: 44px;
      padding: 0 var(--space-2);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      text-align: left;
    }

    [aria-pressed='true'] {
      background: var(--primary-wash);
      font-weight: var(--weight-strong);
    }

    .mark {
      width: 16px;
      color: var(--primary-deep);
    }
  `,
})
export class ModeMenuComponent<Mode extends string> {
  readonly label = input.required<string>();
  readonly value = input.required<Mode>();
  readonly options = input.required<readonly ModeOption<Mode>[]>();
  readonly disabled = input(false);
  readonly open = input(false);
  readonly toggled = output();
  readonly chosen = output<Mode>();

  protected readonly icon = chevronDownOutline;
  protected readonly id = `mode-menu-${++menus}`;
  protected readonly current = computed(
    () => this.options().find(({ value }) => value === this.value())?.label ?? this.value(),
  );
}
