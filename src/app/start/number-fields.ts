/**
 * Selects the number in a field that gets the focus, so that the next digit replaces it. Otherwise, a 2 typed into a field
 * with 10 gives 210. When a tap ends, WebKit undoes an earlier selection.
 */
export function replaceNumbers(page: Document): void {
  page.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLInputElement && target.type === 'number') setTimeout(() => target.select());
  });
}
