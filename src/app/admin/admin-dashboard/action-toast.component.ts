import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

import type { ActionToast } from './action-messages.topic';
import type { FrameTexts } from './frame.texts';

/** The outcome of an action, above whatever section is open. */
@Component({
  selector: 'app-action-toast',
  template: `
    <div
      class="toast"
      [class.error]="toast().tone === 'error'"
      [attr.role]="toast().tone === 'error' ? 'alert' : 'status'"
    >
      <span class="mark" aria-hidden="true">{{ toast().tone === 'success' ? '✓' : '!' }}</span>
      <span class="words">
        <strong>{{ toast().tone === 'success' ? texts().done : texts().attentionNeeded }}</strong>
        <span>{{ toast().message }}</span>
      </span>
      <button type="button" class="icon-button" [attr.aria-label]="texts().closeMessage" (click)="dismissed.emit()">
        <span aria-hidden="true">×</span>
      </button>
    </div>
  `,
  styles: `
    :host {
      position: sticky;
      bottom: var(--space-4);
      z-index: 15;
      display: grid;
      justify-items: center;
      padding: 0 var(--page-side);
      pointer-events: none;
    }

    .toast {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      box-sizing: border-box;
      width: 100%;
      max-width: 460px;
      padding: var(--space-2) var(--space-2) var(--space-2) var(--space-4);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
      pointer-events: auto;
    }

    .mark {
      display: grid;
      place-items: center;
      flex: none;
      width: 28px;
      height: 28px;
      border-radius: var(--corner-round);
      background: var(--good-wash);
      color: var(--good);
      font-weight: var(--weight-title);
    }

    .error .mark {
      background: var(--bad-wash);
      color: var(--bad);
    }

    .words {
      display: grid;
      flex: 1;
      min-width: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ActionToastComponent {
  readonly toast = input.required<ActionToast>();
  readonly texts = input.required<FrameTexts>();
  readonly dismissed = output();
}
