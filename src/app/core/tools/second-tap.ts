const tapRadius = 24;
const secondTapTakes = 700;
/** A later tap on the same button is intended. */
const repeatedTapTakes = 400;

/** The last tap, as long as a second one may follow. */
let lastTap: MouseEvent | undefined;
const remember = (tap: MouseEvent) => {
  lastTap = tap;
  setTimeout(() => {
    if (lastTap === tap) lastTap = undefined;
  }, secondTapTakes);
};
// Plain tests have no document.
globalThis.document?.addEventListener('click', remember, { capture: true });

/** After a tap has opened something, a second tap at this place would hit it, if `canHit`. */
export function ignoreSecondTap(canHit: (target: Element) => boolean): void {
  if (lastTap) ignoreNextTapAt(lastTap, canHit);
}

/** A second tap on the same button would repeat the action, or undo it. Returns a function that allows it again. */
export function ignoreRepeatedTap(): () => void {
  const button = lastTap && (lastTap.target as Element).closest('button');
  return lastTap && button
    ? ignoreNextTapAt(lastTap, (target) => target.closest('button') === button, repeatedTapTakes)
    : () => undefined;
}

/** After a tap has removed what was there, a second tap at this place would hit what is now there, if `canHit`. */
export function ignoreNextTapAt(
  { clientX, clientY }: MouseEvent,
  canHit: (target: Element) => boolean,
  takes = secondTapTakes,
): () => void {
  const ignore = (tap: MouseEvent) => {
    // A click by the keyboard has `detail` 0.
    if (tap.detail === 0) return;
    // After a tap elsewhere, the next one at this place is intended.
    if (Math.hypot(tap.clientX - clientX, tap.clientY - clientY) >= tapRadius) return stop();
    if (!canHit(tap.target as Element)) return;
    tap.stopPropagation();
    tap.preventDefault();
  };
  const stop = () => document.removeEventListener('click', ignore, { capture: true });
  document.addEventListener('click', ignore, { capture: true });
  setTimeout(stop, takes);
  return stop;
}
