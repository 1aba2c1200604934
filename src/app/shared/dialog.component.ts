import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, output, TemplateRef } from '@angular/core';

import { LayerDirective } from './layers/layer.directive';
import { LogoComponent } from './logo.component';

/**
 * A dialog: a bottom sheet on a phone, a centred card on wider screens.
 *
 * `<app-dialog heading="Resultado" closeLabel="Fechar" [open]="open()" (closed)="open.set(false)">
 *    <ng-template> … </ng-template>
 *  </app-dialog>`
 */
@Component({
  selector: 'app-dialog',
  imports: [LayerDirective, LogoComponent, NgTemplateOutlet],
  template: `
    <dialog
      #layer="appLayer"
      class="app-dialog"
      [class.wide]="wide()"
      [appLayer]="open()"
      [locked]="locked()"
      [attr.aria-label]="heading()"
      (closed)="closed.emit()"
    >
      @if (open()) {
        <section class="app-dialog-sheet">
          <header class="card-head">
            @if (logo(); as mark) {
              <app-logo [initials]="mark.initials" [url]="mark.url" />
            }
            <div class="app-dialog-heading">
              @if (eyebrow(); as above) {
                <p class="eyebrow">{{ above }}</p>
              }
              <h2 class="card-title">{{ heading() }}</h2>
            </div>
            @if (closeLabel(); as label) {
              <button
                type="button"
                class="icon-button modal-close"
                [attr.aria-label]="label"
                [disabled]="locked()"
                (click)="layer.askToClose()"
              >
                <span aria-hidden="true">×</span>
              </button>
            }
          </header>
          @if (layer.slowness(); as why) {
            <p class="notice" role="status">{{ why }}</p>
          }
          <fieldset role="none" [disabled]="locked()">
            <ng-container [ngTemplateOutlet]="content()" />
          </fieldset>
        </section>
      }
    </dialog>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class DialogComponent {
  readonly heading = input.required<string>();
  readonly eyebrow = input<string>();
  /** The logo of the club or league that the dialog is about. */
  readonly logo = input<{ readonly initials: string; readonly url: string }>();
  /**
   * The label of the "×" button. Without a label, there is no "×", and the content must offer a way to close the dialog.
   */
  readonly closeLabel = input<string>();
  /** Makes the dialog wider, for tables and many short fields. */
  readonly wide = input(false);
  readonly open = input.required<boolean>();
  /** Prevents the user from closing the dialog and from changing anything in it, such as while it is being stored. */
  readonly locked = input(false);
  /** A request to close: the parent must set `open` to false. */
  readonly closed = output();

  protected readonly content = contentChild.required(TemplateRef);
}
