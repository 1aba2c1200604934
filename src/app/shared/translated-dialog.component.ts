import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  inject,
  input,
  output,
  TemplateRef,
} from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { StaticUiTranslationDirective } from '../i18n/static-ui/static-ui-translation.directive';
import { shownIn } from '../i18n/static-ui/translations';
import { DialogComponent } from './dialog.component';

/** A dialog of the dashboard whose fixed texts stand in the template in Portuguese; used like `app-dialog`. */
@Component({
  selector: 'app-translated-dialog',
  imports: [DialogComponent, NgTemplateOutlet, StaticUiTranslationDirective],
  template: `
    <app-dialog
      [wide]="wide()"
      [eyebrow]="shown().eyebrow"
      [heading]="shown().heading"
      [closeLabel]="shown().closeLabel"
      [open]="open()"
      [locked]="locked()"
      (closed)="closed.emit()"
    >
      <ng-template>
        <div appStaticUiTranslation>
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TranslatedDialogComponent {
  readonly heading = input.required<string>();
  readonly eyebrow = input<string>();
  readonly closeLabel = input<string>();
  readonly open = input.required<boolean>();
  readonly locked = input(false);
  readonly wide = input(false);
  readonly closed = output();

  private readonly language = inject(AppLanguageService).language;
  protected readonly shown = computed(() => {
    const translated = <T extends string | undefined>(text: T) => text && (shownIn(this.language(), text) ?? text);
    return {
      heading: translated(this.heading()) || this.heading(),
      eyebrow: translated(this.eyebrow()),
      closeLabel: translated(this.closeLabel()),
    };
  });
  protected readonly content = contentChild.required(TemplateRef);
}
