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
    '(document:keydown.escape)': 'handleEscape()',
  },
})
export class LayerDirective {
  readonly isOpen = input.required<boolean>({ alias: 'appLayer' });
  /** Stays open until what runs in it has ended. */
  readonly locked = input(false);
  /** Without it the page around the layer stays in use. */
  readonly modal = input(true);
  /** What its style may place it by, as `--opener-top` and so on, wherever that moves. */
  readonly beside = input<HTMLElement>();
  /** The user wants it closed: the owner takes `appLayer` back. */
  readonly closed = output();

  private readonly dialog = inject<ElementRef<HTMLDialogElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private opener: Element | null = null;
  private following = 0;
  /** Its page has been left: what a hidden page still says of it counts no more. */
  private isLeft = false;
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
      this.isLeft = true;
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

  /** The browser tells it to modal ones only. */
  protected handleEscape(): void {
    if (this.dialog.open && !this.modal()) this.askToClose();
  }

  /** The browser closes a dialog on a second Escape whatever its page says. */
  protected handleClose(): void {
    if (this.dialog.open || !this.isOpen() || this.isLeft) return;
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
    this.isLeft = false;
    const { activeElement, body } = document;
    const beside = this.beside();
    // Not every browser gives the focus to a button that is pressed.
    this.opener = activeElement === body ? (beside ?? body) : activeElement;
    if (beside) this.place(beside);
    // The last one in the document lies on top, and no hidden page takes it away.
    document.querySelector('ion-app')?.append(dialog);
    if (this.modal()) dialog.showModal();
    else dialog.show();
    (dialog.querySelector<HTMLElement>('[autofocus]') ?? dialog).focus({ preventScroll: true });
  }

  /** How far each of its sides is from that of the screen. It moves for more reasons than a browser tells. */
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
    this.opener = null;
    cancelAnimationFrame(this.following);
    dialog.close();
    const { activeElement } = document;
    const isLost = !activeElement || activeElement === document.body || dialog.contains(activeElement);
    if (isLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  }
}

const pathOf = (url: string): string | undefined => url.split(/[?#]/)[0];
