const longPressMs = 620;
const stillWithin = 12;
const replySwipe = { atLeast: 58, driftBelow: 42 };

interface Listener {
  /** The touched row, or null. */
  readonly rowOf: (target: EventTarget | null) => HTMLElement | null;
  /** Whether the message allows replies and reactions. */
  readonly isOpen: (row: HTMLElement) => boolean;
  readonly longPressed: (row: HTMLElement) => void;
  readonly swiped: (row: HTMLElement) => void;
}

/** A long press reacts to a message, and a swipe to the right replies to it. */
export function messageGestures(list: HTMLElement, { rowOf, isOpen, longPressed, swiped }: Listener): void {
  let start: { readonly x: number; readonly y: number; readonly row: HTMLElement } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasFired = false;

  function cancelLongPress(): void {
    clearTimeout(timer);
    start?.row.classList.remove('long-pressing');
  }

  list.addEventListener(
    'touchstart',
    ({ target, changedTouches: [touch] }) => {
      cancelLongPress();
      hasFired = false;
      const row = rowOf(target);
      start = touch && row && isOpen(row) ? { x: touch.clientX, y: touch.clientY, row } : undefined;
      if (!start) return;
      start.row.classList.add('long-pressing');
      timer = setTimeout(() => {
        hasFired = true;
        if (start) longPressed(start.row);
      }, longPressMs);
    },
    { passive: true },
  );
  list.addEventListener(
    'touchmove',
    ({ changedTouches: [touch] }) => {
      if (!start || !touch) return;
      const moved = Math.max(Math.abs(touch.clientX - start.x), Math.abs(touch.clientY - start.y));
      if (moved > stillWithin) cancelLongPress();
    },
    { passive: true },
  );
  list.addEventListener('touchcancel', cancelLongPress);
  list.addEventListener('touchend', (event) => {
    cancelLongPress();
    const [touch] = event.changedTouches;
    // Prevents the click after a long press.
    if (hasFired) event.preventDefault();
    else if (start && touch) {
      const isSwipe =
        touch.clientX - start.x > replySwipe.atLeast && Math.abs(touch.clientY - start.y) < replySwipe.driftBelow;
      if (isSwipe) swiped(start.row);
    }
    start = undefined;
  });
}
