import { TestBed } from '@angular/core/testing';

import { GenderSelectComponent } from './gender-select.component';

describe('choice of gender', () => {
  async function open() {
    const fixture = TestBed.createComponent(GenderSelectComponent);
    document.body.append(fixture.nativeElement);
    fixture.componentRef.setInput('value', 'female');
    const picked = vi.fn();
    fixture.componentInstance.valueChange.subscribe(picked);
    await fixture.whenStable();
    const trigger = (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('.trigger')!;
    trigger.focus();
    trigger.click();
    await fixture.whenStable();
    return { fixture, trigger, picked };
  }
  const options = () => document.querySelectorAll('[role=option]').length;

  it('focuses the selected option, follows the arrow keys and selects with a click', async () => {
    const { fixture, trigger, picked } = await open();
    const walked = ['', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Home', 'End'].map((key) => {
      document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
      return [...document.querySelectorAll('[role=option]')].indexOf(document.activeElement!);
    });
    expect(walked).toEqual([1, 2, 0, 2, 0, 2]);
    (document.activeElement as HTMLElement).click();
    await fixture.whenStable();
    expect(picked).toHaveBeenCalledExactlyOnceWith('unspecified');
    expect([options(), document.activeElement]).toEqual([0, trigger]);
    expect(trigger.querySelector('.dot.slate')).not.toBeNull();
  });

  it('keeps the value on Escape', async () => {
    const { fixture, trigger, picked } = await open();
    document.querySelector('dialog')!.dispatchEvent(new Event('cancel', { cancelable: true }));
    await fixture.whenStable();
    expect([options(), document.activeElement, picked.mock.calls]).toEqual([0, trigger, []]);
  });
});
