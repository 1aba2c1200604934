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
import { NavigationStart, Router } from '@angular/router';

/**
 * How everything opens that lies above a page, and how it closes: Escape, a tap beside it, the device's "back" and
 * another page all ask for the same, `closed`. The browser keeps the focus inside; afterwards it is where it was.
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
  },
})
export class LayerDirective {
  readonly isOpen = input.required<boolean>({ alias: 'appLayer' });
  /** Stays open until what runs in it has ended. */
  readonly locked = input(false);
  /** The user wants it closed: the owner takes `appLayer` back. */
  readonly closed = output();

  private readonly dialog = inject<ElementRef<HTMLDialogElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private opener: Element | null = null;
  /** Who selects text and lets go beside the layer has not tapped there. */
  protected pressedInside = false;

  constructor() {
    // One that closes gives the focus back before the next one takes it.
    afterRenderEffect({
      write: () => {
        if (!this.isOpen()) this.hide();
      },
      mixedReadWrite: () => {
        if (this.isOpen()) this.show();
      },
    });
    const router = inject(Router);
    const leaving = router.events.subscribe((event) => {
      const isLeaving = event instanceof NavigationStart && pathOf(event.url) !== pathOf(router.url);
      if (!isLeaving || !this.dialog.open || this.locked()) return;
      this.closed.emit();
      // A page that is being left may not hear of it in time.
      this.hide();
    });
    inject(DestroyRef).onDestroy(() => {
      leaving.unsubscribe();
      this.hide();
      this.dialog.remove();
    });
  }

  protected handleCancel(event: Event): void {
    // A file chooser in it has one as well.
    if (event.target !== this.dialog) return;
    event.preventDefault();
    this.askToClose();
  }

  /** The browser closes a dialog on a second Escape whatever its page says. */
  protected handleClose(): void {
    if (this.dialog.open || !this.isOpen()) return;
    this.askToClose();
    afterNextRender({ mixedReadWrite: () => this.isOpen() && this.show() }, { injector: this.injector });
  }

  protected handleClick({ target }: Event): void {
    if (target === this.dialog && !this.pressedInside) this.askToClose();
  }

  private askToClose(): void {
    if (!this.locked()) this.closed.emit();
  }

  private show(): void {
    const { dialog } = this;
    if (dialog.open || !dialog.isConnected) return;
    this.opener = document.activeElement;
    const { top, right, bottom, left } = this.opener?.getBoundingClientRect() ?? new DOMRect();
    // Menus stand beside what opened them.
    for (const [side, distance] of Object.entries({
      top,
      right: innerWidth - right,
      bottom: innerHeight - bottom,
      left,
    }))
      dialog.style.setProperty(`--opener-${side}`, `${distance}px`);
    // The last one in the document lies on top, and no hidden page takes it away.
    document.querySelector('ion-app')?.append(dialog);
    dialog.showModal();
    (dialog.querySelector<HTMLElement>('[autofocus]') ?? dialog).focus({ preventScroll: true });
  }

  private hide(): void {
    const { opener, dialog } = this;
    if (!opener) return;
    this.opener = null;
    dialog.close();
    const { activeElement } = document;
    const isLost = !activeElement || activeElement === document.body || dialog.contains(activeElement);
    if (isLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  }
}

const pathOf = (url: string): string | undefined => url.split(/[?#]/)[0];
