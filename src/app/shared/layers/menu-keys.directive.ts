import { Directive } from '@angular/core';

/**
 * Keyboard navigation of a menu with one or more columns. The focus starts at the selected item, or else at the first
 * one: `<div role="menu" appMenuKeys>`
 */
@Directive({
  selector: '[appMenuKeys]',
  host: { autofocus: '', tabindex: '-1', '(focus)': 'enter($event)', '(keydown)': 'move($event)' },
})
export class MenuKeysDirective {
  protected enter({ currentTarget }: Event): void {
    const items = itemsOf(currentTarget);
    const isChosen = ({ ariaPressed, ariaSelected }: HTMLElement) => ariaPressed === 'true' || ariaSelected === 'true';
    (items.find(isChosen) ?? items[0])?.focus({ preventScroll: true });
  }

  protected move(event: KeyboardEvent): void {
    const items = itemsOf(event.currentTarget);
    const columns = items.filter(({ offsetTop }) => offsetTop === items[0]?.offsetTop).length;
    const place = items.indexOf(event.target as HTMLElement);
    const goals: Readonly<Record<string, number>> = {
      ArrowDown: place + columns,
      ArrowUp: place - columns,
      Home: 0,
      End: items.length - 1,
      ...(columns > 1 && { ArrowRight: place + 1, ArrowLeft: place - 1 }),
    };
    const goal = goals[event.key];
    if (goal === undefined) return;
    event.preventDefault();
    // In a menu with a single column, the focus moves from the last item to the first one, and back.
    (items[goal] ?? (columns === 1 ? items.at(goal < 0 ? -1 : 0) : undefined))?.focus();
  }
}

const itemsOf = (menu: EventTarget | null): readonly HTMLElement[] => [
  ...(menu as HTMLElement).querySelectorAll<HTMLElement>('button:not(:disabled)'),
];
