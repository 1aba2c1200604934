import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';

import type { ActionToast } from './action-messages.topic';
import type { FrameTexts } from './frame.texts';

/**
 * The outcome of an action, where the thumb is: over the tabs, so that it covers nothing of what comes next. Who has a
 * dialog open reads it above that.
 */
@Component({
  selector: 'app-action-toast',
  host: { popover: 'manual', '[class.error]': "toast().tone === 'error'" },
  template: `
    <div class="toast" [attr.role]="toast().tone === 'error' ? 'alert' : 'status'">
      <span class="mark" aria-hidden="true">{{ toast().tone === 'success' ? '✓' : '!' }}</span>
      <p>
        <strong>{{ toast().tone === 'success' ? texts().done : texts().attentionNeeded }}</strong>
        <span>{{ toast().message }}</span>
      </p>
      <button type="button" class="icon-button" [attr.aria-label]="texts().closeMessage" (click)="dismissed.emit()">
        <span aria-hidden="true">×</span>
      </button>
    </div>
  `,
  styles: `
    :host {
      --tone: var(--good);

      position: fixed;
      inset: auto 0 0;
      box-sizing: border-box;
      width: 100%;
      margin: 0;
      padding: 0 0 env(safe-area-inset-bottom);
      border: 0;
      border-top: 1px solid color-mix(in srgb, var(--tone) 25%, transparent);
      background: var(--good-wash);
      color: var(--ink);
      animation: toast var(--time-layer);
    }

    :host(.error) {
      --tone: var(--bad);

      background: var(--bad-wash);
    }

    :host(.above) {
      inset: 0 0 auto;
      padding: env(safe-area-inset-top) 0 0;
    }

    @keyframes toast {
      from {
        opacity: 0;
      }
    }

    .toast {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      box-sizing: border-box;
      max-width: var(--page-width);
      min-height: var(--tabs-height);
      margin: 0 auto;
      padding: var(--space-1) var(--space-2) var(--space-1) var(--space-4);
    }

    .mark {
      display: grid;
      place-items: center;
      flex: none;
      width: 28px;
      height: 28px;
      border-radius: var(--corner-round);
      background: var(--tone);
      color: var(--surface);
      font-weight: var(--weight-title);
    }

    p {
      flex: 1;
      min-width: 0;
      font-size: var(--text-small);
      line-height: 1.3;
      overflow-wrap: anywhere;
    }

    strong {
      display: block;
      color: var(--tone);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ActionToastComponent {
  readonly toast = input.required<ActionToast>();
  readonly texts = input.required<FrameTexts>();
  readonly dismissed = output();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect(() => {
      this.toast();
      // Anew with each outcome: the last one that was shown lies on top.
      nativeElement.hidePopover();
      nativeElement.classList.toggle('above', document.querySelector('dialog:modal') !== null);
      nativeElement.showPopover();
    });
  }
}
