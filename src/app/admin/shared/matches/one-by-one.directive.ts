import { Directive, ElementRef, inject } from '@angular/core';

const thumb = 24;
const pause = 1000;

/**
 * For lists whose rows leave once they are settled. The second tap of an impatient thumb meets the row that took the
 * place, and must not settle that one too.
 */
@Directive({ selector: '[appOneByOne]' })
export class OneByOneDirective {
  private last?: { readonly button: Element | null; readonly x: number; readonly y: number; readonly at: number };

  constructor() {
    const list: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Before any button hears of it.
    list.addEventListener('click', (tap) => this.judge(tap), { capture: true });
  }

  private judge(tap: MouseEvent): void {
    const { clientX: x, clientY: y, timeStamp: at, detail } = tap;
    // Keys have no place on the screen.
    if (detail === 0) return;
    const { last } = this;
    const button = (tap.target as Element).closest('button');
    const isSecond = last && at - last.at < pause && Math.hypot(x - last.x, y - last.y) < thumb;
    if (isSecond && button !== last.button) {
      tap.stopPropagation();
      tap.preventDefault();
    }
    this.last = { button: isSecond ? last.button : button, x, y, at };
  }
}
