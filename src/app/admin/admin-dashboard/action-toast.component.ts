import { afterRenderEffect, Component, ElementRef, inject, input, output } from '@angular/core';

import { coveredBelow } from '../../shared/in-sight';
import type { ActionToast } from '../shared/action-messages.service';
import type { FrameTexts } from './frame.texts';

/** Shows the result of an action above the tab bar, or at the top while a dialog is open. */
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
      inset: auto 0 calc(var(--floor, 0px) + var(--space-2));
      box-sizing: border-box;
      width: min(100% - 2 * var(--space-3), 640px);
      margin: 0 auto;
      padding: 0;
      border: 1px solid color-mix(in srgb, var(--tone) 25%, transparent);
      border-radius: var(--corner-control);
      background: var(--good-wash);
      box-shadow: var(--shadow-layer);
      color: var(--ink);
      animation: toast var(--time-layer);
    }

    :host(.error) {
      --tone: var(--bad);

      background: var(--bad-wash);
    }

    :host(.above) {
      inset: calc(env(safe-area-inset-top) + var(--space-2)) 0 auto;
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
      min-height: var(--tabs-height);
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
})
export class ActionToastComponent {
  readonly toast = input.required<ActionToast>();
  readonly texts = input.required<FrameTexts>();
  readonly dismissed = output();

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect(() => {
      this.toast();
      // Reopen the toast for each result, because the popover that opened last is on top.
      nativeElement.hidePopover?.();
      nativeElement.style.setProperty('--floor', `${coveredBelow()}px`);
      nativeElement.classList.toggle('above', document.querySelector('dialog:modal') !== null);
      nativeElement.showPopover?.();
    });
  }
}
