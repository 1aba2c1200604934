import { Component, input, output } from '@angular/core';

import { LayerDirective } from './layer.directive';

/**
 * A small card beside its control, moved as far as needed to be fully visible. It is open as long as it exists.
 *
 * `@if (open()) { <app-popover label="Emojis" closeLabel="Fechar" [beside]="button" (closed)="open.set(false)"> … }`
 */
@Component({
  selector: 'app-popover',
  imports: [LayerDirective],
  template: `
    <dialog
      [class.above]="above()"
      [class.from-left]="fromLeft()"
      [class.veiled]="veiled()"
      [attr.aria-label]="label()"
      [appLayer]="true"
      [beside]="beside()"
      [modal]="modal()"
      (closed)="closed.emit()"
    >
      <div class="line">
        <div class="card-beside"><ng-content /></div>
      </div>
      <button
        type="button"
        class="around"
        tabindex="-1"
        [attr.aria-label]="closeLabel()"
        (click)="closed.emit()"
      ></button>
    </dialog>
  `,
  styles: `
    :host {
      display: contents;
    }

    /* Covers the screen. Empty flex items position the card, and shrink if it needs the space. */
    dialog {
      position: fixed;
      inset: 0;
      display: flex;
      flex-direction: column;
      width: 100%;
      max-width: none;
      height: 100%;
      max-height: none;
      margin: 0;
      padding: env(safe-area-inset-top) 0 env(safe-area-inset-bottom);
      box-sizing: border-box;
      border: 0;
      overflow: hidden;
      background: transparent;
      color: var(--ink);
    }

    dialog::before {
      content: '';
      flex: 0 9999 calc(100% - var(--opener-bottom));
    }

    dialog.above {
      flex-direction: column-reverse;
    }

    dialog.above::before {
      flex-basis: calc(100% - var(--opener-top));
    }

    /* A popover that is not modal leaves the page below its control usable. */
    dialog.above:not(:modal) {
      height: var(--opener-top);
    }

    dialog.above:not(:modal)::before {
      flex-basis: 0;
    }

    dialog::backdrop {
      background: transparent;
      backdrop-filter: none;
    }

    dialog.veiled {
      background: rgb(11 27 51 / 32%);
      backdrop-filter: blur(3px);
    }

    .line {
      display: flex;
      flex: 0 1 auto;
      flex-direction: row-reverse;
      min-height: 0;
      pointer-events: none;
    }

    .line::before {
      content: '';
      flex: 0 9999 calc(var(--opener-right) - var(--space-2));
    }

    .from-left .line {
      flex-direction: row;
    }

    .from-left .line::before {
      flex-basis: calc(var(--opener-left) - var(--space-2));
    }

    .card-beside {
      min-width: 0;
      box-sizing: border-box;
      margin: var(--space-2);
      padding: var(--space-2);
      overflow-y: auto;
      overscroll-behavior: contain;
      /* Visible in forced colours. A border would take room from the emoji on a phone. */
      outline: 1px solid transparent;
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
      pointer-events: auto;
      animation: appear var(--time-control) ease-out;
    }

    .around {
      position: absolute;
      z-index: -1;
      inset: 0;
      border: 0;
      background: transparent;
      cursor: default;
    }

    @keyframes appear {
      from {
        opacity: 0;
        transform: scale(0.96);
      }
    }
  `,
})
export class PopoverComponent {
  readonly label = input.required<string>();
  readonly closeLabel = input.required<string>();
  readonly beside = input.required<HTMLElement>();
  readonly above = input(false);
  /** Aligns the card with the left side of its control instead of the right side. */
  readonly fromLeft = input(false);
  /** Dims the page. */
  readonly veiled = input(false);
  /** If false, the page around the popover can still be used. */
  readonly modal = input(true);
  readonly closed = output();
}
