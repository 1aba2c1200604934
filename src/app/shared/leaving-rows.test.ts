import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { LeavingRowsDirective } from './leaving-rows.directive';

@Component({
  imports: [LeavingRowsDirective],
  template: `
    <ul appLeavingRows>
      @for (row of rows(); track row) {
        <li><button (click)="remove(row); $event.stopPropagation()">×</button></li>
      }
    </ul>
  `,
})
class Page {
  readonly rows = signal('abcde');
  readonly remove = (row: string): void => this.rows.update((rows) => rows.replace(row, ''));
}

it('ignores a second tap where a row has left, but no tap elsewhere, no later one and no key', async () => {
  const fixture = TestBed.createComponent(Page);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const tapFirst = async (clientY: number, detail = 1) => {
    const tap = new MouseEvent('click', { bubbles: true, cancelable: true, detail, clientX: 300, clientY });
    document.querySelector('li button')!.dispatchEvent(tap);
    fixture.detectChanges();
    await Promise.resolve();
    return fixture.componentInstance.rows();
  };
  expect(await tapFirst(100)).toBe('bcde');
  expect(await tapFirst(110)).toBe('bcde');
  expect(await tapFirst(100, 0)).toBe('cde');
  expect(await tapFirst(200)).toBe('de');
  vi.advanceTimersByTime(700);
  expect(await tapFirst(200)).toBe('e');
});
