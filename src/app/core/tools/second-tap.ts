/** Seeing something new, deciding, and tapping takes longer. */
const decisionTakes = 500;
/** The answer of a server can take as long. */
const followedFor = 30_000;
const controls = 'a, button, input, label, select, textarea, [role=button]';

/** An element on the screen, and what it says if it can be tapped. */
type Sight = readonly [element?: Element | null, words?: string];

interface Tap {
  readonly x: number;
  readonly y: number;
  /** What the user has tapped. Empty after its action has succeeded: a second tap would repeat it, or undo it. */
  meant: Sight;
  /** What is there now, and since when. */
  seen: Sight;
  since: number;
}

/** The last tap that has reached the page. */
let last: Tap | undefined;

function sightAt({ x, y }: Pick<Tap, 'x' | 'y'>): Sight {
  const element = document.elementFromPoint(x, y);
  const control = element?.closest(controls);
  // A second tap on a toggle corrects the first one.
  if (!control || control.ariaPressed) return [control ?? element];
  return [control, `${control.ariaLabel} ${control.textContent}`];
}

const areSame = (a: Sight, b: Sight): boolean => a[0] === b[0] && a[1] === b[1];

function look(tap: Tap): void {
  const seen = sightAt(tap);
  if (!areSame(seen, tap.seen)) Object.assign(tap, { seen, since: performance.now() });
}

function follow(tap: Tap): void {
  if (last !== tap) return;
  look(tap);
  if (performance.now() - tap.since > followedFor) last = undefined;
  else setTimeout(follow, 100, tap);
}

/** Whether the last tap has just changed what is there, so that the user can't have seen what they would hit. */
function isHasty({ x, y, pointerType }: PointerEvent): boolean {
  if (!last) return false;
  look(last);
  // Between two clicks, a mouse stays in its place, but a finger doesn't.
  const isThere = Math.hypot(x - last.x, y - last.y) < (pointerType === 'mouse' ? 4 : 24);
  return isThere && !areSame(last.seen, last.meant) && performance.now() - last.since < decisionTakes;
}

/**
 * Drops the second of two taps at the same place if a dialog has just opened or closed there, a row has moved up, or the
 * button now does something else.
 */
export function dropHastyTaps(): void {
  const dropIfHasty = (tap: PointerEvent): boolean => {
    if (!isHasty(tap)) return false;
    tap.stopImmediatePropagation();
    tap.preventDefault();
    return true;
  };
  const handle = (tap: PointerEvent): void => {
    // Clicks by the keyboard have `detail` 0. Those by a screen reader on Android have a pressed button.
    if (tap.detail === 0 || tap.buttons > 0 || dropIfHasty(tap)) return;
    const { x, y } = tap;
    const meant = sightAt(tap);
    last = { x, y, meant, seen: meant, since: performance.now() };
    follow(last);
  };
  // Grids of hours are painted from the first touch on.
  addEventListener('pointerdown', dropIfHasty, { capture: true });
  addEventListener('click', handle, { capture: true });
  // Users who scroll or type see what changes.
  const forget = (): void => void (last = undefined);
  for (const name of ['wheel', 'pointercancel', 'keydown'])
    addEventListener(name, forget, { capture: true, passive: true });
}

/** Returns a function to call when the action of the last tap has succeeded. */
export function actionOfLastTap(): () => void {
  const tap = last;
  return () => void (tap && Object.assign(tap, { meant: [], since: performance.now() }));
}
