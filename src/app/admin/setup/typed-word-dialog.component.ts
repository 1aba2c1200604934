import { Component, input, model, output } from '@angular/core';

import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ValueDirective } from '../../shared/value.directive';

/** Asks the user to type a word before data is permanently deleted. */
@Component({
  selector: 'app-typed-word-dialog',
  imports: [TranslatedDialogComponent, ValueDirective],
  template: `
    <app-translated-dialog
      [eyebrow]="eyebrow()"
      [heading]="heading()"
      [closeLabel]="closeLabel()"
      [open]="open()"
      [locked]="busy()"
      (closed)="cancelled.emit()"
    >
      <ng-template>
        <p>
          {{ before() }} <b>{{ name() }}</b> {{ after() }}
        </p>
        @if (notice(); as line) {
          <p class="notice warn">{{ line }}</p>
        }
        @if (error(); as problem) {
          <p class="notice bad" role="alert">{{ problem }}</p>
        }
        <label class="field">
          <span class="label">{{ question() }}</span>
          <input class="input" autocomplete="off" [(appValue)]="typed" />
        </label>
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="cancelled.emit()">Cancelar</button>
          <button type="button" class="button danger" [disabled]="held()" (click)="confirmed.emit()">
            {{ busy() ? busyLabel() : confirmLabel() }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
})
export class TypedWordDialogComponent {
  readonly open = input.required<boolean>();
  readonly eyebrow = input.required<string>();
  readonly heading = input.required<string>();
  readonly closeLabel = input.required<string>();
  readonly before = input.required<string>();
  readonly name = input('');
  readonly after = input('');
  /** Consequences that the user may not expect. */
  readonly notice = input('');
  readonly question = input.required<string>();
  readonly confirmLabel = input.required<string>();
  readonly busyLabel = input.required<string>();
  readonly error = input<string | null>(null);
  readonly busy = input(false);
  /** Disables the button until the word is correct. */
  readonly held = input(false);
  readonly typed = model.required<string>();
  readonly cancelled = output();
  readonly confirmed = output();
}
