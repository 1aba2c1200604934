import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

import { LayerDirective } from '../../shared/layers/layer.directive';
import { MenuKeysDirective } from '../../shared/layers/menu-keys.directive';

export interface MatchAction {
  readonly id: string;
  readonly label: string;
  readonly run: () => unknown;
  readonly disabled?: boolean;
  /** What is waited for. */
  readonly accent?: boolean;
}

export interface MatchActionTexts {
  readonly actionsEyebrow: string;
  readonly closeActionsLabel: string;
  readonly matchControlsTitle: string;
}

/** The round button over the page, and the menu that it opens. */
@Component({
  selector: 'app-match-actions',
  imports: [LayerDirective, MenuKeysDirective],
  template: `
    <button
      #toggle
      type="button"
      class="toggle"
      aria-haspopup="menu"
      [attr.aria-expanded]="open()"
      [attr.aria-label]="texts().actionsEyebrow"
      [title]="texts().actionsEyebrow"
      (click)="toggle.focus(); open.set(true)"
    >
      <span aria-hidden="true">+</span>
    </button>
    <dialog [attr.aria-label]="texts().matchControlsTitle" [appLayer]="open()" (closed)="open.set(false)">
      @if (open()) {
        <div role="menu" appMenuKeys [attr.aria-label]="texts().matchControlsTitle">
          @for (action of actions(); track action.id) {
            <button
              type="button"
              role="menuitem"
              [attr.autofocus]="$first ? '' : null"
              [class.accent]="action.accent"
              [disabled]="action.disabled ?? false"
              (click)="choose(action)"
            >
              {{ action.label }}
            </button>
          }
        </div>
        <button type="button" class="close" [attr.aria-label]="texts().closeActionsLabel" (click)="open.set(false)">
          <span aria-hidden="true">×</span>
        </button>
      }
    </dialog>
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      pointer-events: none;
      /* Beside the cards where there is room, else over them. */
      --side: max(var(--page-side), calc(50% - 380px - 56px));
    }

    .toggle {
      position: absolute;
      right: var(--side);
      bottom: calc(var(--space-4) + env(safe-area-inset-bottom));
      pointer-events: auto;
    }

    .toggle,
    .close {
      display: grid;
      place-items: center;
      width: 56px;
      height: 56px;
      border: 0;
      border-radius: 50%;
      background: var(--primary-fill);
      color: var(--on-primary);
      box-shadow: 0 10px 24px -6px color-mix(in srgb, var(--primary-fill) 70%, transparent);
      font-size: 32px;
      font-weight: 400;
      line-height: 1;
    }

    /* Above the round button, which turns into the way out. */
    dialog {
      inset: auto var(--opener-right) var(--opener-bottom) auto;
      width: min(340px, calc(100% - 2 * var(--page-side)));
      max-width: none;
      margin: 0;
      padding: 0;
      border: 0;
      overflow: visible;
      background: transparent;
    }

    dialog::backdrop {
      background: transparent;
      backdrop-filter: none;
    }

    .close {
      margin: var(--space-3) 0 0 auto;
    }

    [role='menu'] {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      max-height: calc(100dvh - var(--opener-bottom) - 56px - var(--space-6));
      box-sizing: border-box;
      padding: var(--space-2);
      overflow-y: auto;
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
    }

    [role='menuitem'] {
      min-height: var(--control-height);
      padding: 0 var(--space-4);
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    [role='menuitem']:disabled {
      color: var(--ink-soft);
      cursor: default;
    }

    [role='menuitem'].accent {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    @media (hover: hover) {
      [role='menuitem']:not(.accent, :disabled):hover {
        background: var(--ground);
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MatchActionsComponent {
  readonly actions = input.required<readonly MatchAction[]>();
  readonly texts = input.required<MatchActionTexts>();
  readonly open = model.required<boolean>();

  protected choose(action: MatchAction): void {
    this.open.set(false);
    action.run();
  }
}
