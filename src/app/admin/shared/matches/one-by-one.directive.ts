import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

const tapRadius = 24;
const disabledForMs = 700;
const disabledAttribute = 'aria-disabled';

/**
 * For lists whose rows disappear once they are handled. A quick second tap would hit the row that moves up, so buttons
 * that move under the last tap are disabled for a moment. All other buttons stay active.
 */
@Directive({ selector: '[appOneByOne]' })
export class OneByOneDirective {
  private readonly list: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Position of the last tap, and the buttons that were already there. */
  private last?: { readonly x: number; readonly y: number; readonly known: Set<Element> };

  constructor() {
    // Capture, to run before the handlers of the buttons.
    this.list.addEventListener('click', (tap) => this.onTap(tap), { capture: true });
    const rows = new MutationObserver(() => this.disableMovedButtons());
    rows.observe(this.list, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => rows.disconnect());
  }

  private onTap(tap: MouseEvent): void {
    const button = (tap.target as Element).closest('button');
    if (button?.getAttribute(disabledAttribute) === 'true') {
      tap.stopPropagation();
      tap.preventDefault();
    } else if (button && tap.detail > 0) {
      // A keyboard click has `detail` 0 and no position.
      const { clientX: x, clientY: y } = tap;
      this.last = { x, y, known: new Set(this.buttonsAt(x, y)) };
    }
  }

  private buttonsAt(x: number, y: number): HTMLButtonElement[] {
    return [...this.list.querySelectorAll('button')].filter((button) => {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      return x > left - tapRadius && x < right + tapRadius && y > top - tapRadius && y < bottom + tapRadius;
    });
  }

  /** Runs on every change of the rows: a row that disappears further up moves buttons, too. */
  private disableMovedButtons(): void {
    const { last } = this;
    if (!last) return;
    for (const button of this.buttonsAt(last.x, last.y)) {
      if (last.known.has(button)) continue;
      last.known.add(button);
      button.setAttribute(disabledAttribute, 'true');
      setTimeout(() => button.removeAttribute(disabledAttribute), disabledForMs);
    }
  }
}
