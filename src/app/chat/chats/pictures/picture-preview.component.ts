/*
 * Shows one image over the whole screen in a dialog and lets pointer gestures zoom it. The button
 * and the layer's own closing both end in the `closed` output. The component never hides itself,
 * so its user has to remove it then. The gesture handlers are attached to the dialog once it has
 * been rendered.
 */
import { afterNextRender, Component, input, output, viewChild, type ElementRef } from '@angular/core';

import { LayerDirective } from '../../../shared/layers/layer.directive';
import { pictureZoom } from './picture-zoom';

/** A full-screen image with zoom. The dialog is open as long as the component exists. */
@Component({
  selector: 'app-picture-preview',
  imports: [LayerDirective],
  template: `
    <dialog #layer [attr.aria-label]="label()" [appLayer]="true" (closed)="closed.emit()">
      <button type="button" class="icon-button" [attr.aria-label]="closeLabel()" (click)="closed.emit()">
        <span aria-hidden="true">×</span>
      </button>
      <img [src]="address()" [alt]="alt()" decoding="async" draggable="false" />
    </dialog>
  `,
  styles: `
    dialog {
      display: grid;
      place-items: center;
      box-sizing: border-box;
      width: 100vw;
      max-width: none;
      height: 100dvh;
      max-height: none;
      margin: 0;
      padding: max(18px, env(safe-area-inset-top)) 18px max(18px, env(safe-area-inset-bottom));
      border: 0;
      overflow: hidden;
      background: rgb(11 27 51 / 92%);
      touch-action: none;
    }

    img {
      max-width: calc(100vw - 36px);
      max-height: calc(100dvh - 36px);
      border-radius: var(--corner-small);
      object-fit: contain;
      touch-action: none;
      user-select: none;
    }

    dialog.zoomed img {
      cursor: grab;
    }

    .icon-button {
      position: absolute;
      z-index: 1;
      top: max(12px, env(safe-area-inset-top));
      right: 12px;
      background: rgb(11 27 51 / 70%);
      color: #fff;
      font-size: 28px;
    }
  `,
})
export class PicturePreviewComponent {
  readonly address = input.required<string>();
  readonly alt = input.required<string>();
  /**
   * Names the dialog for screen readers, while `alt` describes the image.
   */
  readonly label = input.required<string>();
  readonly closeLabel = input.required<string>();
  readonly closed = output();

  /**
   * A required query throws if it is read before the view exists, so the constructor can't read it
   * directly.
   */
  private readonly layer = viewChild.required<ElementRef<HTMLDialogElement>>('layer');

  constructor() {
    afterNextRender(() => {
      const dialog = this.layer().nativeElement;
      const zoom = pictureZoom(dialog);
      // The listeners are on the dialog, so a gesture may also start beside the image.
      // `touch-action: none` in the styles keeps the browser from taking over the touch for
      // scrolling or its own zoom.
      dialog.addEventListener('pointerdown', zoom.down);
      dialog.addEventListener('pointermove', zoom.move);
      dialog.addEventListener('pointerup', zoom.end);
      // A cancelled pointer sends no `pointerup`, so without this the gesture would not end.
      dialog.addEventListener('pointercancel', zoom.end);
    });
  }
}
