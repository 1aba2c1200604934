import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

import { MenuComponent, type MenuItem } from '../../shared/layers/menu.component';

export interface MatchActionTexts {
  readonly actionsEyebrow: string;
  readonly closeActionsLabel: string;
  readonly matchControlsTitle: string;
}

/** The round button over the page, and the menu that it opens. */
@Component({
  selector: 'app-match-actions',
  imports: [MenuComponent],
  template: `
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
    :host {
      position: absolute;
      inset: 0;
      pointer-events: none;
    }

    .toggle {
      position: absolute;
      /* Beside the cards where there is room, else over them. */
      right: max(var(--page-side), calc(50% - 380px - 56px));
      bottom: calc(var(--space-4) + env(safe-area-inset-bottom));
      display: grid;
      place-items: center;
      width: 56px;
      height: 56px;
      border: 1px solid var(--line);
      border-radius: 50%;
      background: var(--surface);
      color: var(--primary-deep);
      box-shadow: var(--shadow-card);
      font-size: 32px;
      font-weight: 400;
      line-height: 1;
      pointer-events: auto;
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
  readonly texts = input.required<MatchActionTexts>();
  readonly open = model.required<boolean>();

  protected choose(action: MenuItem): void {
    this.open.set(false);
    action.run();
  }
}
