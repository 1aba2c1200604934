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
import {
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';

import { noteOpened, pathOf } from '../../core/tools/whereabouts';
import { slowLineText } from '../slow-line.component';
import { focusTargetOf, returnTo, type FocusTarget } from '../focus/place';
import { isAsking } from './open-question';

/**
 * Opens and closes a `<dialog>`. Escape, a tap outside, the device's back button and a navigation all emit `closed`.
 * When it closes, the focus returns to the element that had it before, or to what is left around it.
 *
 * `<dialog [appLayer]="open()" (closed)="open.set(false)">`
 */
@Directive({
  selector: 'dialog[appLayer]',
  exportAs: 'appLayer',
  host: {
    tabindex: '-1',
    '(input)': 'hasInput = true',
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

  /** Explains a slow connection if the dialog is locked for long. */
  readonly slowness = slowLineText(() => (this.locked() && !isAsking() ? 'the operation' : ''));

  private readonly dialog = inject<ElementRef<HTMLDialogElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  /** The element that had the focus. */
  private opener?: FocusTarget;
  private following = 0;
  /** The page on which the dialog has opened. */
  private page?: string;
  private noteClosed?: () => void;
  /** Hidden although `appLayer` is true, because its page was left. */
  private isAside = false;
  /** Whether the user has typed or chosen anything in the dialog. */
  protected hasInput = false;
  /** Whether the last press began in the dialog. Selecting text and releasing the mouse outside must not close it. */
  protected pressedInside = false;

  constructor() {
    // `write` runs first: when one dialog replaces another, the old one returns the focus before the new one takes it.
    afterRenderEffect({
      write: () => {
        if (!this.isOpen()) this.end();
      },
      mixedReadWrite: () => {
        const isElsewhere = this.isAside && pathOf(this.router.url) !== this.page;
        if (this.isOpen() && !isElsewhere) this.show();
      },
    });
    const navigations = this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.leavePageFor(event.url);
      if (!hasArrived(event)) return;
      // The user may have opened the dialog while the next page was loading.
      this.leavePageFor(this.router.url);
      if (this.isAside && pathOf(this.router.url) === this.page) this.reopen();
    });
    inject(DestroyRef).onDestroy(() => {
      navigations.unsubscribe();
      this.end();
      this.dialog.remove();
    });
  }

  /** During an operation, or with input, the dialog opens again with its page. */
  private leavePageFor(url: string): void {
    if (!this.dialog.open || pathOf(url) === this.page) return;
    if (!this.locked() && !this.hasInput) this.closed.emit();
    // A page that is being left may not react in time, so hide the dialog here.
    this.isAside = true;
    this.hide();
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
    if (this.dialog.open || !this.isOpen() || this.isAside) return;
    this.askToClose();
    this.reopen();
  }

  protected handleClick(tap: MouseEvent): void {
    if (tap.target === this.dialog && !this.pressedInside) this.askToClose();
  }

  /** What the "×" button, Escape and a tap outside do. */
  askToClose(): void {
    if (!this.locked()) this.closed.emit();
  }

  private end(): void {
    this.hide();
    this.noteClosed?.();
    this.noteClosed = undefined;
    this.isAside = false;
    this.hasInput = false;
  }

  private reopen(): void {
    afterNextRender({ mixedReadWrite: () => this.isOpen() && this.show() }, { injector: this.injector });
  }

  private show(): void {
    const { dialog } = this;
    if (dialog.open || !dialog.isConnected) return;
    this.isAside = false;
    this.page = pathOf(this.router.url);
    this.noteClosed ??= noteOpened();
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
    cancelAnimationFrame(this.following);
    dialog.close();
    const { activeElement } = document;
    const isLost = !activeElement || activeElement === document.body || dialog.contains(activeElement);
    if (isLost) returnTo(opener);
  }
}

const hasArrived = (event: unknown): boolean =>
  event instanceof NavigationEnd ||
  event instanceof NavigationError ||
  // Otherwise another navigation follows.
  (event instanceof NavigationCancel && event.code === NavigationCancellationCode.GuardRejected);
