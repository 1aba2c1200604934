import { Component, computed, input } from '@angular/core';

import type { FriendlyMatch } from '../../core/data/matches/friendly-match.record';
import type { FriendlyMatchActionsTopic } from './friendly-match-actions.topic';
import type { FriendlyMatchTexts } from './friendly-match.texts';

/** The buttons to join, leave or cancel a friendly match. Empty if the user can do none of this. */
@Component({
  selector: 'app-friendly-match-buttons',
  template: `
    @if (actions().canToggleFriendlyMatch(match())) {
      <button
        type="button"
        class="button"
        [class.quiet]="isIn()"
        [disabled]="isBusy()"
        (click)="actions().toggleFriendlyMatch(match())"
      >
        {{ isBusy() ? '…' : isIn() ? texts().leave : texts().join }}
      </button>
    }
    @if (actions().canCancelFriendlyMatch(match())) {
      <button
        type="button"
        class="button quiet danger"
        [disabled]="isBusy()"
        (click)="actions().cancelFriendlyMatch(match())"
      >
        {{ texts().removeMatch }}
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    /* Without a button, the template leaves only comment nodes. */
    :host(:empty) {
      display: none;
    }

    .button {
      flex: 1;
      min-height: 44px;
      padding: 0 var(--space-2);
    }
  `,
})
export class FriendlyMatchButtonsComponent {
  readonly actions = input.required<FriendlyMatchActionsTopic>();
  readonly match = input.required<FriendlyMatch>();
  readonly texts = input.required<FriendlyMatchTexts>();

  protected readonly isIn = computed(() => this.actions().isCurrentUserInFriendlyMatch(this.match()));
  protected readonly isBusy = computed(() => this.actions().friendlyMatchActionId() === this.match().id);
}
