import { isShown } from './focus/place';

/** The space below a floating message. */
const gap = 12;

/** The height that the keyboard or the tab bar covers. */
export function coveredBelow(): number {
  const view = window.visualViewport;
  const keyboard = view && view.scale === 1 ? window.innerHeight - view.offsetTop - view.height : 0;
  const tabs = document.querySelector('ion-tab-bar');
  return Math.max(keyboard, tabs && isShown(tabs) ? window.innerHeight - tabs.getBoundingClientRect().top : 0);
}

/** Scrolls a row to one of its tabs or chips, and shows a part of its neighbours, as a hint that there are more. */
export function showInRow(chosen: Element): void {
  const neighbour = 32;
  const row = chosen.parentElement!;
  const [around, own] = [row.getBoundingClientRect(), chosen.getBoundingClientRect()];
  // `scrollIntoView` would also scroll the page.
  row.scrollLeft += Math.min(0, own.left - neighbour - around.left) + Math.max(0, own.right + neighbour - around.right);
}

/** Shows an element above everything else, near the bottom of the screen. Returns a function that puts it back. */
export function float(line: HTMLElement): () => void {
  line.popover = 'manual';
  line.classList.add('afloat');
  line.style.setProperty('--floor', `${coveredBelow() + gap}px`);
  // Browsers before 2024 have no popovers: the message floats there, but under an open dialog.
  line.showPopover?.();
  const foot = line.closest('dialog')?.querySelector('.app-dialog-foot')?.getBoundingClientRect();
  const { top, bottom } = line.getBoundingClientRect();
  // Keep the buttons of the dialog visible.
  if (foot && top < foot.bottom && foot.top < bottom) {
    line.style.setProperty('--floor', `${window.innerHeight - foot.top + gap}px`);
  }
  return () => {
    line.popover = null;
    line.classList.remove('afloat');
  };
}

/**
 * Lets a message float if it is off the screen or under the keyboard. With the next tap or key, it returns to its place
 * in the page. The returned function ends this at once.
 */
export function keepInSight(answer: HTMLElement): () => void {
  const nextInput = new AbortController();
  const observer = new IntersectionObserver(([seen]) => {
    observer.disconnect();
    const { boundingClientRect: box, intersectionRatio } = seen as IntersectionObserverEntry;
    const isInSight = intersectionRatio > 0.9 && box.bottom <= window.innerHeight - coveredBelow();
    if (box.height === 0 || isInSight) return;
    // Keep its space, so that the page doesn't shift.
    const placeholder = document.createElement('div');
    placeholder.style.height = `${box.height}px`;
    answer.before(placeholder);
    const putBack = float(answer);
    nextInput.signal.addEventListener('abort', () => {
      placeholder.remove();
      putBack();
    });
    for (const step of ['pointerdown', 'keydown']) {
      document.addEventListener(step, () => nextInput.abort(), { capture: true, signal: nextInput.signal });
    }
  });
  observer.observe(answer);
  return () => {
    observer.disconnect();
    nextInput.abort();
  };
}
