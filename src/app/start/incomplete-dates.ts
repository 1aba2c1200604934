const dateFieldOf = ({ target }: Event): HTMLInputElement | undefined =>
  target instanceof HTMLInputElement && ['date', 'time'].includes(target.type) ? target : undefined;

/** On the way to 2027, the year is 0002, 0020 and 0202. */
const isIncomplete = ({ validity, value }: HTMLInputElement): boolean => validity.badInput || /^0\d{3}-/.test(value);

/**
 * Hides incomplete dates and times from the forms. On the way from 30 June to 31 July, a field contains 31 June, and the
 * browser reports an empty text. A form would clear the field, or store no date. If the date is still incomplete when the
 * field loses the focus, the field shows the previous one again.
 */
export function ignoreIncompleteDates(page: Document): void {
  let complete = '';
  const listen = (name: string, follow: (field: HTMLInputElement, event: Event) => void) =>
    page.addEventListener(
      name,
      (event) => {
        const field = dateFieldOf(event);
        if (field) follow(field, event);
      },
      { capture: true },
    );
  listen('keydown', (field) => {
    if (!isIncomplete(field)) complete = field.value;
  });
  listen('input', (field, event) => {
    if (isIncomplete(field)) event.stopPropagation();
  });
  listen('blur', (field) => {
    if (isIncomplete(field) && complete) field.value = complete;
  });
}
