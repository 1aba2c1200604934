import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, output, TemplateRef } from '@angular/core';

import { StaticUiTranslationDirective } from '../i18n/static-ui/static-ui-translation.directive';
import { DialogComponent } from './dialog.component';

/** An `app-dialog` for the dashboard. Translates the fixed Portuguese texts of its content. */
@Component({
  selector: 'app-translated-dialog',
  imports: [DialogComponent, NgTemplateOutlet, StaticUiTranslationDirective],
  template: `
    <app-dialog
      [wide]="wide()"
      [eyebrow]="eyebrow()"
      [heading]="heading()"
      [closeLabel]="closeLabel()"
      [open]="open()"
      [locked]="locked()"
      (closed)="closed.emit()"
    >
      <ng-template>
        <div appStaticUiTranslation [attr.data-kept]="kept() || null">
          <ng-container [ngTemplateOutlet]="content()" />
        </div>
      </ng-template>
    </app-dialog>
  `,
  styles: `
    div {
      display: contents;
    }
  `,
})
export class TranslatedDialogComponent {
  readonly heading = input.required<string>();
  readonly eyebrow = input<string>();
  readonly closeLabel = input<string>();
  readonly open = input.required<boolean>();
  readonly locked = input(false);
  readonly wide = input(false);
  /** Whether the form in the dialog survives a restart of the app. */
  readonly kept = input(false);
  readonly closed = output();

  protected readonly content = contentChild.required(TemplateRef);
}
