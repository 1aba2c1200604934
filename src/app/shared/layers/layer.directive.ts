import {
  afterNextRender,
  afterRenderEffect,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  output,
} from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';

import { noteOpened } from '../../core/tools/whereabouts';
import { focusTargetOf, returnTo, type FocusTarget } from '../focus/place';

/**
 * Opens and closes a `<dialog>`. Escape, a tap outside, the device's back button and a navigation all emit `closed`.
 * When it closes, the focus returns to the element that had it before, or to what is left around it.
 *
 * `<dialog [appLayer]="open()" (closed)="open.set(false)">`
 */
@Directive({
  selector: 'dialog[appLayer]',
  host: {
    tabindex: '-1',
    '(cancel)': 'handleCancel($event)',
    '(close)': 'handleClose()',
    '(pointerdown)': 'pressedInside = $event.target !== $event.currentTarget',
    '(click)': 'handleClick($event)',
    '(document:keydown.escape)': 'handleEscape()',
  },
})
export class LayerDirective {
  readonly isOpen = input.required<boolean>({ alias: 'appLayer' });
  /** Prevents the user from closing the dialog, for instance while an operation is running. */
  readonly locked = input(false);
  /** If false, the page around the dialog can still be used. */
  readonly modal = input(true);
  /**
   * The dialog's styles can use the position of this element, as `--opener-top` and so on. It is updated on every
   * frame.
   */
  readonly beside = input<HTMLElement>();
  /** A request to close: the parent must set `appLayer` to false. */
  readonly closed = output();

  private readonly dialog = inject<ElementRef<HTMLDialogElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  /** The element that had the focus. */
  private opener?: FocusTarget;
  private following = 0;
  /** The page on which the dialog has opened. */
  private page?: string;
  private noteClosed = (): void => undefined;
  /** The page was left: ignore later changes of `appLayer` by the hidden page. */
  private isPageLeft = false;
  /** Whether the last press began in the dialog. Selecting text and releasing the mouse outside must not close it. */
  protected pressedInside = false;

  constructor() {
    // `write` runs first: when one dialog replaces another, the old one returns the focus before the new one takes it.
    afterRenderEffect({
      write: () => {
        if (!this.isOpen()) this.hide();
      },
      mixedReadWrite: () => {
        if (this.isOpen()) this.show();
      },
    });
    /** The page that was left during an operation. Its dialog opens again with it, unless the operation has closed it. */
    let busyPage: string | undefined;
    const navigations = this.router.events.subscribe((event) => {
      const hasEnded = event instanceof NavigationEnd;
      if (!hasEnded && !(event instanceof NavigationStart)) return;
      const next = pathOf(hasEnded ? event.urlAfterRedirects : event.url);
      if (hasEnded && next === busyPage) this.reopen();
      // Also at the end: the user may have opened the dialog while the next page was loading.
      if (!this.dialog.open || next === this.page) return;
      busyPage = this.locked() ? this.page : undefined;
      if (!busyPage) this.closed.emit();
      // A page that is being left may not react in time, so close the dialog here.
      this.isPageLeft = true;
      this.hide();
    });
    inject(DestroyRef).onDestroy(() => {
      navigations.unsubscribe();
      this.hide();
      this.dialog.remove();
    });
  }

  protected handleCancel(event: Event): void {
    // Ignore the `cancel` event of file inputs inside the dialog.
    if (event.target !== this.dialog) return;
    event.preventDefault();
    this.askToClose();
  }

  /** Handles Escape in dialogs that are not modal, because browsers fire `cancel` only for modal ones. */
  protected handleEscape(): void {
    if (this.dialog.open && !this.modal()) this.askToClose();
  }

  /** Browsers close a dialog on a second Escape even if `cancel` was prevented: reopen it if it must stay. */
  protected handleClose(): void {
    if (this.dialog.open || !this.isOpen() || this.isPageLeft) return;
    this.askToClose();
    this.reopen();
  }

  protected handleClick(tap: MouseEvent): void {
    if (tap.target === this.dialog && !this.pressedInside) this.askToClose();
  }

  private askToClose(): void {
    if (!this.locked()) this.closed.emit();
  }

  private reopen(): void {
    afterNextRender({ mixedReadWrite: () => this.isOpen() && this.show() }, { injector: this.injector });
  }

  private show(): void {
    const { dialog } = this;
    if (dialog.open || !dialog.isConnected) return;
    this.isPageLeft = false;
    this.page = pathOf(this.router.url);
    if (!this.opener) this.noteClosed = noteOpened();
    const { activeElement, body } = document;
    const beside = this.beside();
    // Some browsers don't focus a clicked button, so the active element may be the body.
    this.opener = focusTargetOf(
      activeElement instanceof HTMLElement && activeElement !== body ? activeElement : (beside ?? body),
    );
    if (beside) this.place(beside);
    // The last element is on top. Outside its page, the dialog stays visible when Ionic hides the page.
    document.querySelector('ion-app')?.append(dialog);
    if (this.modal()) dialog.showModal();
    else dialog.show();
    (dialog.querySelector<HTMLElement>('[autofocus]') ?? dialog).focus({ preventScroll: true });
  }

  /** Sets the distances to the edges of the screen. Not every movement fires an event, so it runs on every frame. */
  private place(beside: HTMLElement): void {
    const { top, right, bottom, left } = beside.getBoundingClientRect();
    for (const [side, distance] of Object.entries({
      top,
      right: innerWidth - right,
      bottom: innerHeight - bottom,
      left,
    }))
      this.dialog.style.setProperty(`--opener-${side}`, `${distance}px`);
    this.following = requestAnimationFrame(() => this.place(beside));
  }

  private hide(): void {
    const { opener, dialog } = this;
    if (!opener) return;
    this.opener = undefined;
    this.noteClosed();
    cancelAnimationFrame(this.following);
    dialog.close();
    const { activeElement } = document;
    const isLost = !activeElement || activeElement === document.body || dialog.contains(activeElement);
    if (isLost) returnTo(opener);
  }
}

const pathOf = (url: string): string | undefined => url.split(/[?#]/)[0];
