const dateFieldOf = ({ target }: Event): HTMLInputElement | undefined =>
  target instanceof HTMLInputElement && ['date', 'time'].includes(target.type) ? target : undefined;

/** While a year is typed, it is 0002, 0020 or 0202. With a digit too many, it is 20277. */
const isIncomplete = ({ validity, value }: HTMLInputElement): boolean =>
  validity.badInput || /^(?!20\d\d-)\d+-/.test(value);

/**
 * Hides incomplete dates and times from the forms. On the way from 30 June to 31 July, a field contains 31 June, and the
 * browser reports an empty text. A form would clear the field, or store no date. If the date is still incomplete when the
 * field loses the focus, the field shows the previous one again.
 */
export function ignoreIncompleteDates(page: Document): void {
  let complete = '';
  let isHidden = false;
  const listen = (name: string, follow: (field: HTMLInputElement, event: Event) => void) =>
    page.addEventListener(
      name,
      (event) => {
        const field = dateFieldOf(event);
        if (field) follow(field, event);
      },
      { capture: true },
    );
  listen('focus', (field) => {
    complete = field.value;
    isHidden = false;
  });
  listen('keydown', (field) => {
    if (!isIncomplete(field)) complete = field.value;
  });
  listen('input', (field, event) => {
    isHidden = field.validity.badInput;
    if (isHidden) event.stopPropagation();
  });
  listen('blur', (field) => {
    const typed = field.value;
    // "27" means 2027.
    if (isIncomplete(field)) field.value = /^00[1-9]\d-/.test(typed) ? typed.replace('00', '20') : complete;
    // The browser reports nothing when the last part of an incomplete date is deleted.
    if (isHidden || field.value !== typed) field.dispatchEvent(new Event('input', { bubbles: true }));
  });
}
