import { Component, computed, inject, input } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { lineFilterTexts } from './line-filter.texts';

/** Selects a line in the field with the pasted list, which can be long. */
@Component({
  selector: 'app-correct-line',
  template: `<button type="button" class="button link small" (click)="select()">{{ label() }}</button>`,
  styles: `
    :host {
      display: block;
    }

    .button.small {
      min-height: 44px;
      padding: 0;
    }
  `,
})
export class CorrectLineComponent {
  readonly field = input.required<HTMLTextAreaElement>();
  /** The place of the line in the text, from 1. */
  readonly lineNumber = input.required<number>();
  /** Whether the line has an address, but no name. */
  readonly isNameless = input(false);
  private readonly language = inject(AppLanguageService).language;
  protected readonly label = computed(() => lineFilterTexts[this.language()].correct);

  protected select(): void {
    const [field, lines] = [this.field(), this.field().value.split('\n')];
    const before = lines.slice(0, this.lineNumber() - 1).reduce((length, line) => length + line.length + 1, 0);
    const line = lines[this.lineNumber() - 1] ?? '';
    field.focus({ preventScroll: true });
    field.scrollIntoView({ block: 'center' });
    field.setSelectionRange(before, before + line.length);
    // The empty first cell is for the name.
    if (this.isNameless() && /^[\t;]/.test(line)) field.setSelectionRange(before, before);
    else if (this.isNameless() && !/[\t;,|]\s*\S/.test(line)) this.makeRoomForName(before + line.search(/\S*@/));
    // Browsers don't scroll to a selection. Lines can wrap, so the place is approximate.
    field.scrollTop = (field.scrollHeight * (this.lineNumber() - 1)) / lines.length - field.clientHeight / 3;
  }

  /** Puts the cursor in front of the address, with a blank between them. A typed name would replace a selected address. */
  private makeRoomForName(address: number): void {
    const field = this.field();
    const place = field.value.slice(0, address).replace(/ +$/, '').length;
    field.setSelectionRange(place, place);
    if (place === address) document.execCommand('insertText', false, ' ');
    field.setSelectionRange(place, place);
  }
}
