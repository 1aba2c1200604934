import { Directive, effect, ElementRef, inject, input, output, signal, untracked } from '@angular/core';

/**
 * Binds the value of a field in which users type: `<input [(appValue)]="name" />`. A form may read the text without
 * blanks, in capitals or limited. The field keeps what was typed until the user leaves it, and then shows what the form
 * has read. Otherwise, the cursor would jump, and phones would repeat or lose letters.
 *
 * The form never sees an incomplete date or time. If the user leaves one, the field shows the last complete one again.
 */
@Directive({
  selector: 'input[appValue], textarea[appValue]',
  host: { '(blur)': 'leave()' },
})
export class ValueDirective {
  readonly appValue = input.required<string | number>();
  readonly appValueChange = output<string>();
  /** Another object after each input, until the user leaves the field. */
  private readonly typed = signal<object | null>(null);

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    // In the capture phase, to run before the listeners of the form.
    this.field.addEventListener('input', (event) => this.read(event), { capture: true });
    let answered: object | null = null;
    effect(() => {
      const [value, typed] = [String(this.appValue()), this.typed()];
      // Otherwise, the form has just read the input. Other changes show at once, for example when a search is cleared.
      if (!typed || typed === answered) this.field.value = value;
      answered = typed;
    });
  }

  private read(event: Event): void {
    this.typed.set({});
    if (isIncomplete(this.field)) event.stopImmediatePropagation();
    else this.appValueChange.emit(this.field.value);
  }

  protected leave(): void {
    const { field } = this;
    const value = String(untracked(this.appValue));
    // The browser reports nothing while an empty date is only half typed.
    if (isCalendarField(field) && field.validity.badInput) field.value = value;
    else if (isCalendarField(field) && untracked(this.typed)) {
      // "27" means 2027.
      if (/^00[1-9]\d-/.test(field.value)) field.value = field.value.replace('00', '20');
      // The browser reports nothing when the last part of an incomplete date is deleted.
      if (field.value !== value) field.dispatchEvent(new Event('input', { bubbles: true }));
    }
    this.typed.set(null);
  }
}

const isCalendarField = ({ type }: HTMLInputElement): boolean => type === 'date' || type === 'time';

/** On the way from 30 June to 31 July, a field contains 31 June. While a year is typed, it is 0002, 0020 or 0202. */
const isIncomplete = (field: HTMLInputElement): boolean =>
  isCalendarField(field) && (field.validity.badInput || /^(?!20\d\d-)\d+-/.test(field.value));
