import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

const thumb = 24;
const pause = 700;
const resting = 'aria-disabled';

/**
 * For lists whose rows leave once they are settled. The second tap of an impatient thumb meets the row that took the
 * place, and must not settle that one too: for a moment its buttons rest, and look like it. All others can be tapped at
 * once.
 */
@Directive({ selector: '[appOneByOne]' })
export class OneByOneDirective {
  private readonly list: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private last?: { readonly button: Element; readonly x: number; readonly y: number };

  constructor() {
    // Before any button hears of it.
    this.list.addEventListener('click', (tap) => this.judge(tap), { capture: true });
    const rows = new MutationObserver(() => this.rest());
    rows.observe(this.list, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => rows.disconnect());
  }

  private judge(tap: MouseEvent): void {
    const button = (tap.target as Element).closest('button');
    if (button?.getAttribute(resting) === 'true') {
      tap.stopPropagation();
      tap.preventDefault();
    } else if (button && tap.detail > 0) {
      // Keys have no place on the screen.
      this.last = { button, x: tap.clientX, y: tap.clientY };
    }
  }

  private rest(): void {
    const { last } = this;
    if (!last || last.button.isConnected) return;
    this.last = undefined;
    for (const button of this.list.querySelectorAll('button')) {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      const isNear = last.x > left - thumb && last.x < right + thumb && last.y > top - thumb && last.y < bottom + thumb;
      if (!isNear) continue;
      button.setAttribute(resting, 'true');
      setTimeout(() => button.removeAttribute(resting), pause);
    }
  }
}
