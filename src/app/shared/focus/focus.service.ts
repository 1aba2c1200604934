import { afterEveryRender, Injectable } from '@angular/core';

import { focusOn, isShown, focusTargetOf, returnTo, type FocusTarget } from './place';

const headings = 'h1, [role=heading][aria-level="1"]';
/** On a phone, they would open the keyboard. */
const textFields = 'input:not([type=checkbox], [type=radio]), textarea';

interface LeftPage {
  /** The element that had the focus. */
  readonly place: FocusTarget | undefined;
  readonly scrolled: number;
}

/**
 * Keeps the place of people who use a keyboard or a screen reader. When the focused element disappears, such as a
 * button that was pressed, the nearest row or card gets the focus. A new page begins at its heading, which is also the
 * title of the document. Going back returns to the element that had the focus.
 */
@Injectable({ providedIn: 'root' })
export class FocusService {
  /** The focused element, also after it has disappeared. */
  private last?: FocusTarget;
  /** The open page. Ionic keeps earlier ones, hidden. */
  private page?: HTMLElement;
  private left = new WeakMap<HTMLElement, LeftPage>();
  private isHeadingWanted = false;
  /** Until the first key or tap, the browser announces the page. */
  private isUsed = false;

  constructor() {
    document.addEventListener('focusin', ({ target }) => (this.last = focusTargetOf(target as HTMLElement)));
    document.addEventListener('focusout', ({ target, relatedTarget }) => {
      // The user has tapped beside the element. If it has disappeared instead, it is hidden or disabled by then.
      const isLeft = () => this.last?.element === target && isUsable(this.last.element);
      if (!relatedTarget) queueMicrotask(() => isLeft() && document.hasFocus() && (this.last = undefined));
    });
    const use = (): void => {
      this.isUsed = true;
      this.isHeadingWanted = false;
    };
    for (const step of ['keydown', 'pointerdown']) document.addEventListener(step, use, { capture: true });
    // These events don't bubble.
    document.addEventListener('ionViewWillLeave', () => this.leavePage(), { capture: true });
    const enter = ({ target }: Event) => this.enterPage(target as HTMLElement);
    document.addEventListener('ionViewDidEnter', enter, { capture: true });
    // The last phase, because dialogs move the focus in earlier ones.
    afterEveryRender({ read: () => this.follow() });
  }

  /** Moves the focus to the heading of the open page, once it is there. */
  goToHeading(): void {
    this.isHeadingWanted = this.isUsed;
    frame()?.scrollTo(0, 0);
  }

  /** The next page begins at its heading, also if the user returns to it. */
  startAgain(): void {
    this.left = new WeakMap();
  }

  private leavePage(): void {
    const { page } = this;
    const element = document.activeElement as HTMLElement;
    const isInPage = page?.contains(element) && !element.matches(textFields);
    if (page)
      this.left.set(page, { place: isInPage ? focusTargetOf(element) : undefined, scrolled: frame()?.scrollTop ?? 0 });
  }

  private enterPage(entered: HTMLElement): void {
    // The tabs are a page, too, with the open one in it.
    const page = entered.querySelector<HTMLElement>('.ion-page:not(.ion-page-hidden)') ?? entered;
    if (page === this.page) return;
    this.page = page;
    const { place, scrolled = 0 } = this.left.get(page) ?? {};
    frame()?.scrollTo(0, scrolled);
    if (place) returnTo(place);
    else this.isHeadingWanted = this.isUsed && !page.contains(document.activeElement);
    this.follow();
  }

  private follow(): void {
    const heading = [...(this.page?.querySelectorAll<HTMLElement>(headings) ?? [])].find(isShown);
    const title = heading ? `${heading.textContent.trim()} · Tovalo` : 'Tovalo';
    if (document.title !== title) document.title = title;
    if (heading && this.isHeadingWanted) {
      this.isHeadingWanted = false;
      return focusOn(heading);
    }
    const { activeElement, body } = document;
    const { last } = this;
    if (!last || (activeElement !== body && activeElement !== last.element)) return;
    // A button that is disabled while it saves gets the focus back.
    const isWaiting = isShown(last.element) && (activeElement === last.element || last.element.matches(':disabled'));
    if (!isWaiting) returnTo(last);
  }
}

/** On a very low screen, it scrolls, with the page and the bars around it. */
const frame = () => document.querySelector('ion-app');

const isUsable = (element: HTMLElement): boolean => isShown(element) && !element.matches(':disabled');
