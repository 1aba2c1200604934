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
import { slowOperationText } from '../slow-line.component';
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

  /**
   * Set if the dialog is locked for long. The user can then put it aside: it comes back with the next tap on its page or
   * section, or when the operation fails.
   */
  readonly slowness = slowOperationText(() => this.locked() && !isAsking());

  private readonly dialog = inject<ElementRef<HTMLDialogElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  /** The element that had the focus. */
  private opener?: FocusTarget;
  private following = 0;
  /** The page on which the dialog has opened. */
  private page?: string;
  /** The part of the page that belongs to the dialog: its section of the dashboard, or the whole content. */
  private region?: Element | null;
  private noteClosed?: () => void;
  /** Hidden although `appLayer` is true: its page was left, or the user has put it aside. */
  private isAside = false;
  private tapsOnPage = new AbortController();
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
        const mustWait = this.locked() || pathOf(this.router.url) !== this.page;
        if (this.isOpen() && !(this.isAside && mustWait)) this.show();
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
    this.putAside();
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
    if (!this.locked()) return this.closed.emit();
    if (!this.slowness()) return;
    this.putAside();
    const comeBack = (tap: Event) => {
      // The menu of the dashboard and other pages stay within reach.
      if (!this.region?.contains(tap.target as Node)) return;
      tap.stopImmediatePropagation();
      tap.preventDefault();
      this.show();
    };
    document.addEventListener('click', comeBack, { capture: true, signal: this.tapsOnPage.signal });
  }

  private putAside(): void {
    this.isAside = true;
    this.hide();
  }

  private end(): void {
    this.hide();
    this.noteClosed?.();
    this.noteClosed = undefined;
    this.tapsOnPage.abort();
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
    this.tapsOnPage.abort();
    this.tapsOnPage = new AbortController();
    this.page = pathOf(this.router.url);
    this.noteClosed ??= noteOpened();
    // Before the dialog moves out of it.
    this.region ??= dialog.closest('app-section-host, ion-content');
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
