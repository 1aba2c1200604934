import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

import { MenuComponent, type MenuItem } from '../../shared/layers/menu.component';

export interface MatchActionTexts {
  readonly actionsEyebrow: string;
  readonly closeActionsLabel: string;
  readonly matchControlsTitle: string;
}

export interface MatchNextStep {
  readonly label: string | undefined;
  readonly run: () => unknown;
}

/** Below the page, always in reach: what the match waits for, and the menu with all that can be done. */
@Component({
  selector: 'app-match-actions',
  imports: [MenuComponent],
  host: { '[class.lone]': '!nextStep()' },
  template: `
    @if (nextStep(); as step) {
      <button type="button" class="button" [disabled]="busy()" (click)="step.run()">{{ step.label }}</button>
    }
    <button
      #toggle
      type="button"
      class="toggle"
      aria-haspopup="menu"
      [attr.aria-expanded]="open()"
      [attr.aria-label]="texts().actionsEyebrow"
      [title]="texts().actionsEyebrow"
      (click)="open.set(true)"
    >
      <span aria-hidden="true">+</span>
    </button>
    @if (open()) {
      <app-menu
        [items]="actions()"
        [label]="texts().matchControlsTitle"
        [closeLabel]="texts().closeActionsLabel"
        [button]="toggle"
        [above]="true"
        (chosen)="choose($event)"
        (closed)="open.set(false)"
      />
    }
  `,
  styles: `
    /* A strip of its own: over the page, the buttons would cover a result or somebody's points. */
    :host {
      position: relative;
      display: flex;
      align-items: center;
      justify-content: flex-end;
      flex: none;
      gap: var(--space-3);
      padding: var(--space-2) max(var(--page-side), (100% - var(--page-width)) / 2 + var(--page-side))
        calc(var(--space-3) + env(safe-area-inset-bottom));
      background: var(--ground);
    }

    /* The page fades out above it. */
    :host::before {
      content: '';
      position: absolute;
      inset: auto 0 100%;
      height: var(--space-5);
      background: linear-gradient(transparent, var(--ground));
      pointer-events: none;
    }

    /* The menu alone takes no strip: the page ends above it. */
    :host(.lone) {
      position: absolute;
      right: 0;
      bottom: 0;
      background: none;
      pointer-events: none;
    }

    :host(.lone)::before {
      content: none;
    }

    :host(.lone) > * {
      pointer-events: auto;
    }

    .button {
      flex: 1;
    }

    .toggle {
      display: grid;
      place-items: center;
      flex: none;
      width: 56px;
      height: 56px;
      padding: 0;
      border: 1px solid var(--line);
      border-radius: 50%;
      background: var(--surface);
      color: var(--primary-deep);
      box-shadow: var(--shadow-card);
      font-size: 32px;
      font-weight: 400;
      line-height: 1;
    }

    /* It turns into the way out. */
    .toggle span {
      transition: transform var(--time-control);
    }

    .toggle[aria-expanded='true'] span {
      transform: rotate(45deg);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MatchActionsComponent {
  readonly actions = input.required<readonly MenuItem[]>();
  readonly nextStep = input<MatchNextStep>();
  readonly busy = input(false);
  readonly texts = input.required<MatchActionTexts>();
  readonly open = model.required<boolean>();

  protected choose(action: MenuItem): void {
    this.open.set(false);
    action.run();
  }
}
