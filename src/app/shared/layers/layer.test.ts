import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

import { dropHastyTaps } from '../../core/tools/second-tap';
import { pause } from '../../core/tools/time';
import { DialogsService } from '../dialogs.service';
import { LayerDirective } from './layer.directive';
import { isAsking } from './open-question';

@Component({
  imports: [LayerDirective],
  template: `
    <button id="opener" (click)="menu.set(true)">Ações</button>
    <dialog id="menu" [appLayer]="menu()" (closed)="menu.set(false)">
      @if (menu()) {
        <button id="entry" (click)="menu.set(false); form.set(true)">Resultado</button>
      }
    </dialog>
    <dialog id="form" [appLayer]="form()" [locked]="sending()" (closed)="form.set(false)">
      <p>Sets</p>
    </dialog>
  `,
})
class Page {
  readonly menu = signal(false);
  readonly form = signal(false);
  readonly sending = signal(false);
}

describe('layer', () => {
  async function open() {
    const fixture = TestBed.createComponent(Page);
    document.body.append(fixture.nativeElement);
    await fixture.whenStable();
    const at = <T extends HTMLElement>(id: string) => document.querySelector<T>(`#${id}`)!;
    const press = async (id: string) => {
      at(id).focus();
      at(id).click();
      await fixture.whenStable();
    };
    return { page: fixture.componentInstance, fixture, at, press };
  }

  it('traps the focus, and returns it to the element that had it before the menu', async () => {
    const { page, fixture, at, press } = await open();
    await press('opener');
    await press('entry');
    expect([at<HTMLDialogElement>('menu').open, document.activeElement?.id]).toEqual([false, 'form']);
    at('form').dispatchEvent(new Event('cancel', { cancelable: true }));
    await fixture.whenStable();
    expect([page.form(), document.activeElement?.id]).toEqual([false, 'opener']);
  });

  it('returns the focus to what is left around the element that had it', async () => {
    const { page, fixture, at, press } = await open();
    const closeWithout = async (change: (opener: HTMLElement, row: HTMLElement) => void) => {
      const row = document.createElement('li');
      at('opener').before(row);
      row.append('Ana ', at('opener'));
      await press('opener');
      change(at('opener'), row);
      page.menu.set(false);
      await fixture.whenStable();
      return document.activeElement;
    };
    const hide = (opener: HTMLElement) => (opener.style.visibility = 'hidden');
    expect((await closeWithout(hide))?.tagName).toBe('LI');
    at('opener').style.visibility = '';
    expect(await closeWithout((_, row) => row.remove())).toHaveProperty('tagName', 'LI');
  });

  it('stays as the first of two quick taps has left it, open or closed', async () => {
    dropHastyTaps();
    const { page, fixture, at } = await open();
    const { x: clientX, y: clientY } = at('opener').getBoundingClientRect();
    const tapTwice = async () => {
      for (const _ of ['first', 'second']) {
        const tap = { bubbles: true, cancelable: true, detail: 1, clientX, clientY };
        document.elementFromPoint(clientX, clientY)!.dispatchEvent(new PointerEvent('click', tap));
        await fixture.whenStable();
      }
      return page.menu();
    };
    expect(await tapTwice()).toBe(true);
    await pause(500);
    expect(await tapTwice()).toBe(false);
  });

  it('stays open while it is locked, even if the browser closes it on a second Escape', async () => {
    const { page, fixture, at } = await open();
    page.form.set(true);
    page.sending.set(true);
    await fixture.whenStable();
    const form = at<HTMLDialogElement>('form');
    form.click();
    form.close();
    await vi.waitFor(() => expect(form.matches(':modal')).toBe(true));
    expect(page.form()).toBe(true);

    page.sending.set(false);
    await fixture.whenStable();
    at('form')
      .querySelector('p')!
      .dispatchEvent(new Event('pointerdown', { bubbles: true }));
    form.click();
    expect(page.form()).toBe(true);
    form.dispatchEvent(new Event('pointerdown'));
    form.click();
    expect(page.form()).toBe(false);
  });

  it('closes with its page, and ignores changes of the hidden page', async () => {
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: Page }])] });
    const { page, fixture, at } = await open();
    page.form.set(true);
    await fixture.whenStable();
    const form = at<HTMLDialogElement>('form');
    const closed = new Promise((resolve) => form.addEventListener('close', resolve));
    // Simulates a dialog that is open as long as it exists.
    vi.spyOn(page.form, 'set').mockImplementation(() => undefined);
    await TestBed.inject(Router).navigateByUrl('/outra');
    await closed;
    await fixture.whenStable();
    expect(form.open).toBe(false);
  });

  it('closes with its page if it has opened while the next page was loading', async () => {
    let load!: (isLoaded: boolean) => void;
    const isLoaded = new Promise<boolean>((resolve) => (load = resolve));
    const path = { path: 'outra', component: Page, canActivate: [() => isLoaded] };
    TestBed.configureTestingModule({ providers: [provideRouter([path])] });
    const { page, at } = await open();
    const opening = TestBed.inject(Router).navigateByUrl('/outra');
    page.menu.set(true);
    await vi.waitFor(() => expect(at<HTMLDialogElement>('menu').open).toBe(true));
    load(true);
    await opening;
    expect([page.menu(), at<HTMLDialogElement>('menu').open]).toEqual([false, false]);
  });

  it('leaves with its page, and comes back with it during an operation or with input', async () => {
    const routes = [
      { path: 'falha', loadComponent: () => Promise.reject(new Error('offline')) },
      { path: '**', component: Page },
    ];
    TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
    const { page, fixture, at } = await open();
    const isOpenOn = async (path: string) => {
      await TestBed.inject(Router)
        .navigateByUrl(path)
        .catch(() => undefined);
      await fixture.whenStable();
      return at<HTMLDialogElement>('form').open;
    };
    const openForm = async () => {
      page.form.set(true);
      await fixture.whenStable();
    };
    const type = () => at('form').dispatchEvent(new Event('input', { bubbles: true }));
    await openForm();
    expect([await isOpenOn('/outra'), await isOpenOn('/')]).toEqual([false, false]);
    await openForm();
    page.sending.set(true);
    await fixture.whenStable();
    expect([await isOpenOn('/outra'), await isOpenOn('/')]).toEqual([false, true]);
    page.sending.set(false);
    await fixture.whenStable();
    type();
    expect([await isOpenOn('/outra'), await isOpenOn('/'), await isOpenOn('/falha')]).toEqual([false, true, true]);
    page.form.set(false);
    await fixture.whenStable();
    expect([await isOpenOn('/outra'), await isOpenOn('/')]).toEqual([false, false]);
  });

  it('that closes leaves its toast on the screen until it can be read', async () => {
    const { page, fixture, at } = await open();
    const dialogs = TestBed.inject(DialogsService);
    const shownFor = async (leave: () => void) => {
      page.form.set(true);
      await fixture.whenStable();
      const [begun, told] = [performance.now(), dialogs.toast('Resultado submetido')];
      const line = at('form').querySelector('.toast-line')!;
      leave();
      await vi.waitFor(() => expect(line.parentElement).toBe(document.body));
      let seen = performance.now();
      const looking = setInterval(() => (seen = line.checkVisibility() ? performance.now() : seen), 50);
      await told;
      clearInterval(looking);
      return seen - begun;
    };
    expect(await shownFor(() => page.form.set(false))).toBeGreaterThan(3000);
    expect(await shownFor(() => fixture.destroy())).toBeGreaterThan(3000);
  });

  it('asks a question, and treats closing it as a no', async () => {
    const dialogs = TestBed.inject(DialogsService);
    const question = { heading: 'Apagar?', message: '<b>Tudo</b>', confirm: 'Apagar', cancel: 'Voltar' };
    const answer = async (act: (asked: HTMLElement) => void) => {
      const asked = await vi.waitUntil(() => document.querySelector<HTMLElement>('[role=alertdialog]:modal'));
      act(asked);
    };
    const press = (name: string) => (asked: HTMLElement) =>
      [...asked.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === name)!.click();

    const agreed = dialogs.confirm(question);
    await answer((asked) => {
      expect(asked.textContent).toContain('<b>Tudo</b>');
      press('Apagar')(asked);
    });
    expect(await agreed).toBe(true);
    const left = dialogs.confirm(question);
    await answer((asked) => asked.dispatchEvent(new Event('cancel', { cancelable: true })));
    expect(await left).toBe(false);
    const written = dialogs.prompt({ ...question, placeholder: 'Porquê?', longest: 9 });
    await answer(press('Apagar'));
    expect(await written).toBe('');
    expect(document.querySelector('[role=alertdialog]')).toBeNull();
  });

  it('ends a question when its user leaves the page, also if they have begun to answer', async () => {
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: Page }])] });
    const question = { heading: 'Recusar?', confirm: 'Recusar', cancel: 'Voltar', placeholder: 'Porquê?', longest: 9 };
    const answer = TestBed.inject(DialogsService).prompt(question);
    const field = await vi.waitUntil(() => document.querySelector<HTMLTextAreaElement>('[role=alertdialog] textarea'));
    field.value = 'Trocado';
    field.dispatchEvent(new Event('input', { bubbles: true }));
    await TestBed.inject(Router).navigateByUrl('/outra');
    expect([document.querySelector('[role=alertdialog]'), isAsking()]).toEqual([null, false]);
    expect(await answer).toBeUndefined();
  });

  it('asks once after a double tap, and again after an answer', async () => {
    const dialogs = TestBed.inject(DialogsService);
    const question = { heading: 'Desativar?', message: 'Bruno Sá', confirm: 'Desativar', cancel: 'Voltar' };
    const asked = () => document.querySelectorAll<HTMLElement>('[role=alertdialog]:modal');
    const agree = async () => {
      await vi.waitUntil(() => asked().length > 0);
      expect(asked()).toHaveLength(1);
      asked()[0]!.querySelector<HTMLElement>('button:last-child')!.click();
    };
    for (const _ of ['now', 'again']) {
      const answers = Promise.all([dialogs.confirm(question), dialogs.confirm(question)]);
      await agree();
      expect(await answers).toEqual([true, false]);
      expect(asked()).toHaveLength(0);
    }
  });
});
