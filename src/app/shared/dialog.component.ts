import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, contentChild, input, output, TemplateRef } from '@angular/core';

import { LayerDirective } from './layers/layer.directive';
import { LogoComponent } from './logo.component';

/**
 * A layer above the page: a sheet from below on a phone, a card in the middle elsewhere.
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
                (click)="closed.emit()"
              >
                <span aria-hidden="true">×</span>
              </button>
            }
          </header>
          <ng-container [ngTemplateOutlet]="content()" />
        </section>
      }
    </dialog>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DialogComponent {
  readonly heading = input.required<string>();
  readonly eyebrow = input<string>();
  /** The mark of the club or league that it is about. */
  readonly logo = input<{ readonly initials: string; readonly url: string }>();
  /** Without it there is no "×": the content itself offers the way out. */
  readonly closeLabel = input<string>();
  /** For tables and many short fields. */
  readonly wide = input(false);
  readonly open = input.required<boolean>();
  /** Stays open until what runs in it has ended. */
  readonly locked = input(false);
  /** The user wants it closed: the owner sets `open` to false. */
  readonly closed = output();

  protected readonly content = contentChild.required(TemplateRef);
}
