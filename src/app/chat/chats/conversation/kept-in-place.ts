/** So near to its end a conversation follows what comes in. */
const nearEnd = 140;
const probeStep = 24;
/** For so long cards and pictures may still grow around the row to which the user is led. */
const ledForMs = 3000;

/**
 * Keeps a scrolled list still while it changes: at its end it stays at its end, elsewhere the row that stands on top
 * stays where it is, whether messages arrive above it or a picture gets its height.
 */
export function keptInPlace(viewport: HTMLElement, content: HTMLElement) {
  let isAtEnd = true;
  let anchor: { readonly row: Element; readonly top: number } | undefined;
  let led: { readonly row: Element; readonly until: number } | undefined;

  const distanceToEnd = (): number => viewport.scrollHeight - viewport.scrollTop - viewport.clientHeight;
  const toEnd = (): void => {
    viewport.scrollTop = viewport.scrollHeight;
  };

  function remember(): void {
    isAtEnd = distanceToEnd() < nearEnd;
    const row = rowOnTop();
    anchor = row && { row, top: row.getBoundingClientRect().top };
  }

  /** Between the messages there are other things, and above them all as well. */
  function rowOnTop(): Element | undefined {
    const { left, top, bottom, width } = viewport.getBoundingClientRect();
    for (let line = top + probeStep; line < bottom; line += probeStep) {
      for (const element of document.elementsFromPoint(left + width / 2, line)) {
        const row = element.closest('[data-row]');
        if (row && content.contains(row)) return row;
      }
    }
    return undefined;
  }

  const showLed = (behavior: ScrollBehavior): void => led?.row.scrollIntoView({ behavior, block: 'center' });

  function settle(): void {
    if (led && Date.now() > led.until) led = undefined;
    // Whatever changes the list stops a scroll that is on its way.
    if (led?.row.isConnected) showLed('instant');
    else if (isAtEnd) toEnd();
    else if (anchor?.row.isConnected) viewport.scrollTop += anchor.row.getBoundingClientRect().top - anchor.top;
  }

  // It is told after the layout and before the picture: nobody sees the list jump.
  const sizes = new ResizeObserver(settle);
  sizes.observe(content);
  sizes.observe(viewport);
  viewport.addEventListener('scroll', remember, { passive: true });
  for (const touch of ['wheel', 'touchstart', 'pointerdown', 'keydown']) {
    viewport.addEventListener(touch, () => (led = undefined), { passive: true });
  }

  return {
    goToEnd(): void {
      led = undefined;
      isAtEnd = true;
      toEnd();
    },
    /** The user is led elsewhere: the end no longer holds the list. */
    leadTo(row: Element): void {
      isAtEnd = false;
      anchor = undefined;
      led = { row, until: Date.now() + ledForMs };
      showLed('smooth');
    },
    stop: (): void => sizes.disconnect(),
  };
}
