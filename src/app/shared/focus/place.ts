/** An element, and where it is in the elements around it, from the inside out. Ends at the element's page. */
export interface FocusTarget {
  readonly element: HTMLElement;
  readonly around: readonly { readonly parent: HTMLElement; readonly index: number }[];
}

/** What a screen reader reads as one thing. Never a button: a second Enter would press it. */
const things = 'li, tr, section, article, dialog, .notice, .task-row, [data-row], .card:not(button)';

export function focusTargetOf(element: HTMLElement): FocusTarget {
  const around: { parent: HTMLElement; index: number }[] = [];
  let child = element;
  while (child.parentElement && !child.matches('.ion-page, body')) {
    around.push({ parent: child.parentElement, index: [...child.parentElement.children].indexOf(child) });
    child = child.parentElement;
  }
  return { element, around };
}

/** iOS has `checkVisibility` only from 17.4 on. */
export const isShown = (element: Element): boolean =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible';

const takesFocus = (element: HTMLElement): boolean => {
  element.focus({ preventScroll: true });
  return document.activeElement === element;
};

/** Focuses an element that the Tab key doesn't reach, such as a heading or a row. */
export function focusOn(element: HTMLElement): void {
  if (takesFocus(element) || element.hasAttribute('tabindex')) return;
  element.tabIndex = -1;
  const restore = () => element.removeAttribute('tabindex');
  if (takesFocus(element)) element.addEventListener('blur', restore, { once: true });
  else restore();
}

/** Focuses the element. If it is gone, focuses what is now in its place, beside it or around it. */
export function returnTo({ element, around }: FocusTarget): void {
  if (isShown(element) && !element.matches(':disabled')) return focusOn(element);
  const nearest = around
    .filter(({ parent }) => isShown(parent))
    .flatMap(({ parent, index }) => {
      const beside = [...parent.children];
      return [...beside.slice(index), ...beside.slice(0, index).reverse(), parent];
    })
    .find((next) => next.matches(things) && isShown(next));
  if (nearest instanceof HTMLElement) focusOn(nearest);
}
