/** The space below a floating message. */
const gap = 12;

/** The height that the keyboard or the tab bar covers. */
export function coveredBelow(): number {
  const view = window.visualViewport;
  const keyboard = view && view.scale === 1 ? window.innerHeight - view.offsetTop - view.height : 0;
  const tabs = document.querySelector('ion-tab-bar');
  return Math.max(keyboard, tabs?.checkVisibility() ? window.innerHeight - tabs.getBoundingClientRect().top : 0);
}

/** Shows an element above everything else, near the bottom of the screen. Returns a function that puts it back. */
export function float(line: HTMLElement): () => void {
  line.popover = 'manual';
  line.classList.add('afloat');
  line.style.setProperty('--floor', `${coveredBelow() + gap}px`);
  line.showPopover();
  return () => {
    line.popover = null;
    line.classList.remove('afloat');
  };
}

/**
 * Lets a message float if it is off the screen or under the keyboard. With the next tap or key, it returns to its place
 * in the page.
 */
export function keepInSight(answer: HTMLElement): () => void {
  const goingOn = new AbortController();
  const observer = new IntersectionObserver(([seen]) => {
    observer.disconnect();
    const { boundingClientRect: place, intersectionRatio } = seen as IntersectionObserverEntry;
    const isInSight = intersectionRatio > 0.9 && place.bottom <= window.innerHeight - coveredBelow();
    if (place.height === 0 || isInSight) return;
    // Keep its space, so that the page doesn't shift.
    const freePlace = document.createElement('div');
    freePlace.style.height = `${place.height}px`;
    answer.before(freePlace);
    const land = float(answer);
    goingOn.signal.addEventListener('abort', () => {
      freePlace.remove();
      land();
    });
    for (const step of ['pointerdown', 'keydown']) {
      document.addEventListener(step, () => goingOn.abort(), { capture: true, signal: goingOn.signal });
    }
  });
  observer.observe(answer);
  return () => {
    observer.disconnect();
    goingOn.abort();
  };
}
