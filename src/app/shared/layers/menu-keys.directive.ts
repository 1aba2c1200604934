import { Directive } from '@angular/core';

const steps: Readonly<Record<string, (place: number, last: number) => number>> = {
  ArrowDown: (place, last) => (place < last ? place + 1 : 0),
  ArrowUp: (place, last) => (place > 0 ? place - 1 : last),
  Home: () => 0,
  End: (_, last) => last,
};

/** The keys that a menu answers besides those of its layer: `<div role="menu" appMenuKeys>` */
@Directive({ selector: '[appMenuKeys]', host: { '(keydown)': 'move($event)' } })
export class MenuKeysDirective {
  protected move(event: KeyboardEvent): void {
    const step = steps[event.key];
    if (!step) return;
    const menu = event.currentTarget as HTMLElement;
    const items = [...menu.querySelectorAll<HTMLElement>('[role=menuitem]:not(:disabled)')];
    event.preventDefault();
    items[step(items.indexOf(event.target as HTMLElement), items.length - 1)]?.focus();
  }
}
