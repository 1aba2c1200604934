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
  /** Where the thumb is, and which buttons it has met there. */
  private last?: { readonly x: number; readonly y: number; readonly met: Set<Element> };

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
      const { clientX: x, clientY: y } = tap;
      this.last = { x, y, met: new Set(this.buttonsAt(x, y)) };
    }
  }

  private buttonsAt(x: number, y: number): HTMLButtonElement[] {
    return [...this.list.querySelectorAll('button')].filter((button) => {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      return x > left - thumb && x < right + thumb && y > top - thumb && y < bottom + thumb;
    });
  }

  /** Also when it is a row further up that leaves, settled before the last one. */
  private rest(): void {
    const { last } = this;
    if (!last) return;
    for (const button of this.buttonsAt(last.x, last.y)) {
      if (last.met.has(button)) continue;
      last.met.add(button);
      button.setAttribute(resting, 'true');
      setTimeout(() => button.removeAttribute(resting), pause);
    }
  }
}
