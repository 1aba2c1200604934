import { Component, input, output } from '@angular/core';

import { MenuKeysDirective } from './menu-keys.directive';
import { PopoverComponent } from './popover.component';

export interface MenuItem {
  readonly id: string;
  readonly label: string;
  readonly run: () => unknown;
  readonly icon?: string;
  /** A line below the label that says what the action does. */
  readonly hint?: string;
  readonly disabled?: boolean;
  /** Highlights the action that the user should take next. */
  readonly accent?: boolean;
  /** Marks an action that can't be undone. */
  readonly danger?: boolean;
  /** Shows a line above the item. */
  readonly startsGroup?: boolean;
}

@Component({
  selector: 'app-menu',
  imports: [MenuKeysDirective, PopoverComponent],
  template: `
    <app-popover
      [label]="label()"
      [closeLabel]="closeLabel()"
      [beside]="button()"
      [above]="above()"
      (closed)="closed.emit()"
    >
      <div role="menu" appMenuKeys [attr.aria-label]="label()">
        @for (item of items(); track item.id) {
          @if (item.startsGroup) {
            <hr />
          }
          <button
            type="button"
            role="menuitem"
            [class.accent]="item.accent"
            [class.danger]="item.danger"
            [disabled]="item.disabled ?? false"
            [attr.aria-label]="item.hint ? item.label : null"
            [attr.aria-description]="item.hint"
            (click)="chosen.emit(item)"
          >
            @if (item.icon) {
              <span class="icon" aria-hidden="true">{{ item.icon }}</span>
            }
            <span>
              {{ item.label }}
              @if (item.hint) {
                <span class="hint small soft">{{ item.hint }}</span>
              }
            </span>
          </button>
        }
      </div>
    </app-popover>
  `,
  styles: `
    :host {
      display: contents;
    }

    [role='menu'] {
      display: grid;
      min-width: 170px;
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: var(--control-height);
      padding: 0 var(--space-4);
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    button:focus-visible {
      outline-offset: -3px;
    }

    hr {
      width: calc(100% - 2 * var(--space-4));
      margin: var(--space-1) auto;
      border: 0;
      border-top: 1px solid var(--line);
    }

    .icon {
      width: 20px;
      color: var(--primary-deep);
      font-size: 18px;
      font-weight: var(--weight-card);
      text-align: center;
    }

    .hint {
      display: block;
      padding-bottom: var(--space-1);
    }

    .danger {
      color: var(--bad);
    }

    .accent {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    button:disabled {
      color: var(--ink-soft);
      cursor: default;
    }

    @media (hover: hover) {
      button:not(.accent, :disabled):hover {
        background: var(--ground);
      }
    }
  `,
})
export class MenuComponent {
  readonly items = input.required<readonly MenuItem[]>();
  readonly label = input.required<string>();
  readonly closeLabel = input.required<string>();
  readonly button = input.required<HTMLElement>();
  readonly above = input(false);
  readonly chosen = output<MenuItem>();
  readonly closed = output();
}
