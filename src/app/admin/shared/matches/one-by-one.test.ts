import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { OneByOneDirective } from './one-by-one.directive';

@Component({
  imports: [OneByOneDirective],
  template: `
    <div appOneByOne>
      @for (name of waiting(); track name) {
        <button type="button" (click)="settle(name)">{{ name }}</button>
      }
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class RowsComponent {
  readonly waiting = signal(['first', 'second', 'third']);
  readonly settle = (name: string) => this.waiting.update((names) => names.filter((other) => other !== name));
}

it.each([
  ['a second tap at once', 300, 0, ['second', 'third']],
  ['a tap on the next row after a look at it', 1200, 0, ['third']],
  ['a tap at once on another place', 300, 200, ['third']],
])('%s settles only what it was meant for', async (_what, after, away, left) => {
  const rows = TestBed.createComponent(RowsComponent);
  const tap = async (at: number, clientY: number) => {
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX: 100, clientY });
    Object.defineProperty(click, 'timeStamp', { value: at });
    (rows.nativeElement as HTMLElement).querySelector('button')!.dispatchEvent(click);
    await rows.whenStable();
  };
  await rows.whenStable();
  await tap(5000, 400);
  await tap(5000 + after, 400 + away);
  expect(rows.componentInstance.waiting()).toEqual(left);
});
