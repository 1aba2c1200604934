import { Directive, effect, ElementRef, inject, input, output, signal } from '@angular/core';

/**
 * Binds the value of a field in which users type: `<input [(appValue)]="name" />`. A form may read the text without
 * blanks, in capitals or limited. The field keeps what was typed until the user leaves it, and then shows what the form
 * has read. Otherwise, the cursor would jump, and phones would repeat or lose letters.
 */
@Directive({
  selector: 'input[appValue], textarea[appValue]',
  host: { '(input)': 'read()', '(blur)': 'typed.set(null)' },
})
export class ValueDirective {
  readonly appValue = input.required<string | number>();
  readonly appValueChange = output<string>();
  /** Another object after each input, until the user leaves the field. */
  protected readonly typed = signal<object | null>(null);

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    let answered: object | null = null;
    effect(() => {
      const [value, typed] = [String(this.appValue()), this.typed()];
      // Otherwise, the form has just read the input. Other changes show at once, for example when a search is cleared.
      if (!typed || typed === answered) this.field.value = value;
      answered = typed;
    });
  }

  protected read(): void {
    this.typed.set({});
    this.appValueChange.emit(this.field.value);
  }
}
