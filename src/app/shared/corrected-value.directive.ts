import { Directive, effect, ElementRef, inject, input, signal } from '@angular/core';

/**
 * Shows a value that is corrected while the user types it. The typed text stays until the field loses the focus. Then
 * it shows the corrected value.
 */
@Directive({
  selector: 'input[appCorrectedValue]',
  host: { '(focus)': 'hasFocus.set(true)', '(blur)': 'hasFocus.set(false)' },
})
export class CorrectedValueDirective {
  readonly appCorrectedValue = input.required<string | number>();
  protected readonly hasFocus = signal(false);

  constructor() {
    const { nativeElement: field } = inject<ElementRef<HTMLInputElement>>(ElementRef);
    effect(() => {
      if (!this.hasFocus()) field.value = String(this.appCorrectedValue());
    });
  }
}
