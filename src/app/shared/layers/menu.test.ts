import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { MenuComponent, type MenuItem } from './menu.component';

const item = (id: string, disabled = false): MenuItem => ({ id, label: id, disabled, run: () => undefined });

@Component({
  imports: [MenuComponent],
  template: `
    <button #button id="button" [style]="'position: fixed; width: 40px; height: 40px;' + place()">⋮</button>
    @if (open()) {
      <app-menu
        label="Ações"
        closeLabel="Fechar"
        [items]="items"
        [button]="button"
        [above]="above()"
        (closed)="open.set(false)"
      />
    }
  `,
})
class Page {
  readonly open = signal(false);
  readonly above = signal(false);
  readonly place = signal('top: 0; left: 0');
  readonly items = [item('Reagir', true), item('Responder'), item('Copiar'), item('Apagar')];
}

describe('menu', () => {
  async function open(place = 'top: 100px; right: 100px', above = false) {
    const fixture = TestBed.createComponent(Page);
    document.body.append(fixture.nativeElement);
    const page = fixture.componentInstance;
    page.place.set(place);
    page.above.set(above);
    await fixture.whenStable();
    document.querySelector<HTMLElement>('#button')!.focus();
    page.open.set(true);
    await fixture.whenStable();
    const boxes = () => {
      const [button, menu] = ['#button', '.card-beside'].map((found) => document.querySelector(found)!);
      menu!.getAnimations().forEach((animation) => animation.finish());
      return { button: button!.getBoundingClientRect(), menu: menu!.getBoundingClientRect() };
    };
    return { page, fixture, boxes };
  }

  it('supports the arrow keys, and returns the focus', async () => {
    const { page, fixture } = await open();
    const walked = ['', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Home', 'End'].map((key) => {
      document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
      return document.activeElement?.textContent?.trim();
    });
    expect(walked).toEqual(['Responder', 'Copiar', 'Apagar', 'Responder', 'Apagar', 'Responder', 'Apagar']);
    document.querySelector('dialog')!.dispatchEvent(new Event('cancel', { cancelable: true }));
    await fixture.whenStable();
    expect([page.open(), document.activeElement?.id]).toEqual([false, 'button']);
  });

  it('follows its button when that moves', async () => {
    const { page, fixture, boxes } = await open();
    const isBelow = () => {
      const { button, menu } = boxes();
      return menu.top >= button.bottom && menu.top < button.bottom + 10 && Math.abs(menu.right - button.right) < 1;
    };
    expect(isBelow()).toBe(true);
    page.place.set('top: 30px; right: 60px');
    await fixture.whenStable();
    await vi.waitFor(() => expect(isBelow()).toBe(true));
  });

  it.each([
    ['top: 0; left: 0', true],
    ['top: 0; right: 0', true],
    ['bottom: 0; left: 0', false],
    ['bottom: -60px; right: -30px', false],
  ])('is fully visible beside a button at %s', async (place, above) => {
    const { menu } = (await open(place, above)).boxes();
    expect(menu.width).toBeGreaterThan(100);
    expect(menu.top >= 0 && menu.left >= 0 && menu.right <= innerWidth && menu.bottom <= innerHeight).toBe(true);
  });
});
