import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { ValueDirective } from './value.directive';

@Component({
  imports: [ValueDirective],
  template: `<input type="number" [appValue]="minutes()" (appValueChange)="change(+$event)" />`,
})
class MinutesComponent {
  readonly minutes = signal(90);
  protected readonly change = (typed: number) => this.minutes.set(Math.max(30, typed));
}

it('keeps the typed text until the field is left, and shows other changes at once', async () => {
  const fixture = TestBed.createComponent(MinutesComponent);
  const { minutes } = fixture.componentInstance;
  const field = (fixture.nativeElement as HTMLElement).querySelector('input')!;
  const type = async (text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
    return [field.value, minutes()];
  };
  await fixture.whenStable();
  expect(field.value).toBe('90');
  field.focus();
  expect([await type('4'), await type('45'), await type('4')]).toEqual([
    ['4', 30],
    ['45', 45],
    ['4', 30],
  ]);
  field.blur();
  await fixture.whenStable();
  expect(field.value).toBe('30');

  field.focus();
  await type('50');
  minutes.set(0);
  await fixture.whenStable();
  expect(field.value).toBe('0');
});
