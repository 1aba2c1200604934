/*
 * Tests the directive in a list whose rows disappear when they are tapped. The rows have a fixed
 * size, so that removing one moves the next exactly under the last tap. The taps are made by hand
 * with a position, because the directive compares that position with the place of the buttons.
 * This needs real layout, as all rectangles would be zero without it.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { OneByOneDirective } from './one-by-one.directive';

@Component({
  imports: [OneByOneDirective],
  template: `
    <div appOneByOne>
      @for (name of waiting(); track name) {
        <button type="button" style="display: block; height: 60px; width: 200px" (click)="settle(name)">
          {{ name }}
        </button>
      }
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class RowsComponent {
  readonly waiting = signal(['first', 'second', 'third', 'fourth']);
  /**
   * A property instead of a method, so that the second test can replace it with a mock.
   */
  settle = (name: string): void => this.waiting.update((names) => names.filter((other) => other !== name));
}

it('handles the tapped row, and disables the row that takes its place for a moment', async () => {
  const rows = TestBed.createComponent(RowsComponent);
  const list = rows.nativeElement as HTMLElement;
  const buttons = () => [...list.querySelectorAll('button')];
  const tap = async (place: number) => {
    const { x, y } = buttons()[place]!.getBoundingClientRect();
    // The middle of a button of 200 × 60 px. The neighbours begin 30 px away, beyond the 24 px
    // that the directive adds around a button.
    const at = { clientX: x + 100, clientY: y + 30 };
    // `detail: 1` marks a pointer click; the directive takes no position from a click with 0.
    buttons()[place]!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, ...at }));
    // Lets the list render and the mutation observer run before the next step looks at the
    // buttons.
    await rows.whenStable();
  };
  const resting = () => buttons().map((button) => button.getAttribute('aria-disabled') === 'true');
  await rows.whenStable();

  await tap(0);
  // "second" is now where "first" was tapped. The other two are too far away.
  expect(resting()).toEqual([true, false, false]);
  // Hits the disabled "second", so the list must stay the same.
  await tap(0);
  expect(rows.componentInstance.waiting()).toEqual(['second', 'third', 'fourth']);
  // "fourth" is in the third place and can be tapped although "second" is still disabled. No row
  // follows it, so nothing moves up.
  await tap(2);
  expect(rows.componentInstance.waiting()).toEqual(['second', 'third']);
  // Waits for the timeout of the directive instead of using a fixed delay.
  await expect.poll(resting).toEqual([false, false]);
  await tap(0);
  expect(rows.componentInstance.waiting()).toEqual(['third']);
});

it('disables a row that moves under the last tap because a row further up disappears', async () => {
  const rows = TestBed.createComponent(RowsComponent);
  const settle = vi.fn();
  // Must happen before the first rendering. The mock leaves the list alone, so a tap removes no
  // row here.
  rows.componentInstance.settle = settle;
  await rows.whenStable();
  const buttons = () => [...(rows.nativeElement as HTMLElement).querySelectorAll('button')];
  // Measured once: both taps use the same position, although another row is there by then.
  const { x, y } = buttons()[1]!.getBoundingClientRect();
  const tapSecondPlace = () => {
    const at = { clientX: x + 100, clientY: y + 30 };
    buttons()[1]!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, ...at }));
  };
  tapSecondPlace();
  // Removes "first" without a tap, which moves "third" to the second place.
  rows.componentInstance.waiting.set(['second', 'third', 'fourth']);
  await rows.whenStable();
  tapSecondPlace();
  // The second tap went to "third", which was disabled and didn't reach the handler.
  expect(settle.mock.calls).toEqual([['second']]);
});
