import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

import { ignoreNextTapAt } from '../core/tools/second-tap';

/**
 * For a list whose rows leave when one of their buttons is tapped. The next row moves up, so its button ignores a second
 * tap.
 */
@Directive({ selector: '[appLeavingRows]' })
export class LeavingRowsDirective {
  constructor() {
    const list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let last: { readonly tap: MouseEvent; readonly button: Element } | undefined;
    // Capture: a button may stop its clicks.
    const remember = (tap: MouseEvent) => {
      const button = (tap.target as Element).closest('button');
      last = button ? { tap, button } : undefined;
    };
    list.addEventListener('click', remember, { capture: true });
    const changes = new MutationObserver(() => {
      if (!last || last.button.isConnected) return;
      ignoreNextTapAt(last.tap, (target) => list.contains(target));
      last = undefined;
    });
    changes.observe(list, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => changes.disconnect());
  }
}
