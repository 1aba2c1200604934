/** Room between a floating line and what it floats above. */
const gap = 12;

/** How much the keyboard, or else the tabs, take from the bottom of the window. */
export function coveredBelow(): number {
  const view = window.visualViewport;
  const keyboard = view && view.scale === 1 ? window.innerHeight - view.offsetTop - view.height : 0;
  const tabs = document.querySelector('ion-tab-bar');
  return Math.max(keyboard, tabs?.checkVisibility() ? window.innerHeight - tabs.getBoundingClientRect().top : 0);
}

/** Lets a line float above everything, where a thumb and the eye are. Taps go through it. Answers how it lands again. */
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
 * An answer that stands below the fold, or under the keyboard, floats until the person goes on; then it is found in its
 * own place.
 */
export function keepInSight(answer: HTMLElement): () => void {
  const goingOn = new AbortController();
  const observer = new IntersectionObserver(([seen]) => {
    observer.disconnect();
    const { boundingClientRect: place, intersectionRatio } = seen as IntersectionObserverEntry;
    const isInSight = intersectionRatio > 0.9 && place.bottom <= window.innerHeight - coveredBelow();
    if (place.height === 0 || isInSight) return;
    // Its place stays free: nothing moves away from under a finger when it lands.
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
