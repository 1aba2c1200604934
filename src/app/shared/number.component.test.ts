import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { NumberComponent } from './number.component';

@Component({
  imports: [NumberComponent],
  template: `
    <label>
      Pontos
      <app-number
        #points
        [smallest]="0"
        [most]="5"
        [step]="0.5"
        [value]="stored()"
        (input)="stored.set(points.number())"
      />
    </label>
  `,
})
class PointsComponent {
  readonly stored = signal(1);
}

beforeEach(() => localStorage.setItem('tovalo-preferred-language', 'pt-PT'));

async function openField() {
  const fixture = TestBed.createComponent(PointsComponent);
  const page = fixture.nativeElement as HTMLElement;
  const { stored } = fixture.componentInstance;
  await fixture.whenStable();
  const field = page.querySelector('input')!;
  const show = async () => {
    await fixture.whenStable();
    return [field.value, stored(), page.querySelector('.problem')?.textContent];
  };
  const type = (text: string) => {
    field.focus();
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
    return show();
  };
  const leave = () => {
    field.blur();
    return show();
  };
  return { field, stored, show, type, leave };
}

it('keeps the typed text until the field is left', async () => {
  const { type, leave } = await openField();
  expect([await type('1.'), await type('1.5'), await leave()]).toEqual([
    ['1.', 1, undefined],
    ['1.5', 1.5, undefined],
    ['1,5', 1.5, undefined],
  ]);
});

it('keeps the last number if the text is none, and says so', async () => {
  const { type, leave, stored, show } = await openField();
  await type('2');
  expect([await type('2x'), await leave()]).toEqual([
    ['2x', 2, undefined],
    ['2', 2, 'De 0 a 5.'],
  ]);
  stored.set(3);
  expect(await show()).toEqual(['3', 3, undefined]);
});

it('says which numbers are possible', async () => {
  const { type, leave } = await openField();
  await type('7');
  expect(await leave()).toEqual(['7', 7, 'De 0 a 5.']);
});

it('moves with the arrow keys, up to the limits', async () => {
  const { field, show, type } = await openField();
  await type('4,5');
  for (const expected of ['5', '5']) {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', cancelable: true }));
    expect(await show()).toEqual([expected, 5, undefined]);
  }
});
