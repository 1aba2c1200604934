/** Within this distance from its end, the list scrolls to new messages. */
const nearEnd = 140;
const probeStep = 24;
/** For this long, cards and images around the target row may still change their height. */
const targetForMs = 3000;

/**
 * Keeps the scroll position when older messages or images load. At its end, the list stays at the end. Elsewhere, the
 * topmost visible row doesn't move. Calls `settled` after each change of a size, which may cause no scroll event.
 */
export function keptInPlace(viewport: HTMLElement, content: HTMLElement, settled: () => void) {
  let isAtEnd = true;
  let anchor: { readonly row: Element; readonly top: number } | undefined;
  let target: { readonly row: Element; readonly until: number } | undefined;

  const layout = () => ({ top: viewport.scrollTop, end: viewport.scrollHeight - viewport.clientHeight });
  /** The layout after the last correction or scroll event. */
  let known = layout();
  const toEnd = (): void => {
    viewport.scrollTop = viewport.scrollHeight;
  };

  function remember(): void {
    const { top, end } = layout();
    // A message may have arrived since the last correction. The user has not scrolled away from it.
    isAtEnd = Math.min(end, known.end) - top < nearEnd;
    if (end === known.end) {
      const row = rowOnTop();
      anchor = row && { row, top: row.getBoundingClientRect().top };
    } else if (anchor) {
      anchor = { row: anchor.row, top: anchor.top + known.top - top };
    }
    known = { top, end: known.end };
  }

  /** The topmost visible row. Tests several heights, because there are gaps and other elements between the rows. */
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

  const showTarget = (behavior: ScrollBehavior): void => target?.row.scrollIntoView({ behavior, block: 'center' });

  function settle(): void {
    if (target && performance.now() > target.until) target = undefined;
    // Jump to the target, because a change of the list interrupts smooth scrolling.
    if (target?.row.isConnected) showTarget('instant');
    else if (isAtEnd) toEnd();
    else if (anchor?.row.isConnected) viewport.scrollTop += anchor.row.getBoundingClientRect().top - anchor.top;
    known = layout();
    settled();
  }

  // Observers run after the layout and before the paint, so the correction is invisible.
  const sizes = new ResizeObserver(settle);
  // With its padding, which makes room for a floating button.
  sizes.observe(content, { box: 'border-box' });
  sizes.observe(viewport);
  viewport.addEventListener('scroll', remember, { passive: true });
  for (const touch of ['wheel', 'touchstart', 'pointerdown', 'keydown']) {
    viewport.addEventListener(touch, () => (target = undefined), { passive: true });
  }

  return {
    goToEnd(): void {
      target = undefined;
      isAtEnd = true;
      toEnd();
    },
    scrollToRow(row: Element): void {
      isAtEnd = false;
      anchor = undefined;
      target = { row, until: performance.now() + targetForMs };
      showTarget('smooth');
    },
    stop: (): void => sizes.disconnect(),
  };
}
