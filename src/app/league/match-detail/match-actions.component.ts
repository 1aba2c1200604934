import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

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
  host: { '(keydown.escape)': 'open.set(false)' },
  template: `
    <button
      type="button"
      class="toggle"
      aria-haspopup="menu"
      [attr.aria-expanded]="open()"
      [attr.aria-label]="texts().actionsEyebrow"
      [title]="texts().actionsEyebrow"
      (click)="open.set(!open())"
    >
      <span aria-hidden="true">{{ open() ? '×' : '+' }}</span>
    </button>
    @if (open()) {
      <button
        type="button"
        class="behind modal-close"
        tabindex="-1"
        [attr.aria-label]="texts().closeActionsLabel"
        (click)="open.set(false)"
      ></button>
      <div class="menu" role="menu" [attr.aria-label]="texts().matchControlsTitle">
        @for (action of actions(); track action.id) {
          <button
            type="button"
            role="menuitem"
            [class.accent]="action.accent"
            [disabled]="action.disabled ?? false"
            (click)="choose(action)"
          >
            {{ action.label }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      pointer-events: none;
      /* Beside the cards where there is room, else over them. */
      --side: max(var(--page-side), calc(50% - 380px - 56px));
    }

    button,
    .menu {
      pointer-events: auto;
    }

    .behind {
      position: absolute;
      inset: 0;
      border: 0;
      background: transparent;
      cursor: default;
    }

    .toggle {
      position: absolute;
      z-index: 1;
      right: var(--side);
      bottom: calc(var(--space-4) + env(safe-area-inset-bottom));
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

    .menu {
      position: absolute;
      right: var(--side);
      bottom: calc(var(--space-4) + 56px + var(--space-3) + env(safe-area-inset-bottom));
      display: grid;
      width: min(340px, calc(100% - 2 * var(--page-side)));
      box-sizing: border-box;
      padding: var(--space-2);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
    }

    .menu button {
      min-height: var(--control-height);
      padding: 0 var(--space-4);
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    .menu button:disabled {
      color: var(--ink-soft);
      cursor: default;
    }

    .menu .accent {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    @media (hover: hover) {
      .menu button:not(.accent, :disabled):hover {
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
