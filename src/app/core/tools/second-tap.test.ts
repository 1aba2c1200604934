import { actionOfLastTap, dropHastyTaps } from './second-tap';

const row = '<li style="height: 60px"><button style="width: 200px; height: 60px">Apagar</button></li>';
const list = `<ul style="position: fixed; inset: 0 auto auto 0; margin: 0; padding: 0">${row.repeat(3)}</ul>`;

beforeAll(dropHastyTaps);
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  document.body.innerHTML = `${list}<dialog style="margin: 0; width: 300px; height: 300px"></dialog>`;
});
afterEach(() => {
  turnWheel();
  vi.useRealTimers();
  document.body.innerHTML = '';
});

/** Taps at this distance from the middle of the first row. Returns whether the tap has reached the page. */
function tap(distance = 0, how: PointerEventInit = {}, type = 'click'): boolean {
  const [clientX, clientY] = [100, 30 + distance];
  const at = { bubbles: true, cancelable: true, detail: 1, pointerType: 'touch', clientX, clientY };
  return document.elementFromPoint(clientX, clientY)!.dispatchEvent(new PointerEvent(type, { ...at, ...how }));
}

const turnWheel = (): void => void dispatchEvent(new Event('wheel'));
const rename = (button: HTMLElement): void => void (button.textContent = 'Reativar');
const wait = (time: number): void => void vi.advanceTimersByTime(time);

it.each<[string, (button: HTMLElement) => void]>([
  ['a row has moved up', (button) => button.parentElement!.remove()],
  ['the button has another meaning', rename],
  ['a dialog has opened', () => document.querySelector('dialog')!.showModal()],
  [
    'the answer has just come',
    (button) => {
      wait(800);
      rename(button);
      wait(300);
    },
  ],
])('drops a second tap if %s', (_, change) => {
  expect(tap()).toBe(true);
  change(document.querySelector('button')!);
  expect([tap(0, {}, 'pointerdown'), tap(15), tap()]).toEqual([false, false, false]);
  wait(600);
  expect(tap()).toBe(true);
});

it.each<[string, (button: HTMLElement) => boolean]>([
  ['on the same button', () => tap()],
  ['by the keyboard', (button) => (rename(button), tap(0, { detail: 0 }))],
  ['elsewhere, and the next one', (button) => (rename(button), tap(60) && tap())],
  ['of a mouse that has moved', (button) => (rename(button), tap(8, { pointerType: 'mouse' }))],
  ['after scrolling', (button) => (rename(button), turnWheel(), tap())],
])('lets a second tap %s count', (_, second) => {
  tap();
  expect(second(document.querySelector('button')!)).toBe(true);
});

it('lets a second tap correct a toggle', () => {
  const button = document.querySelector('button')!;
  button.ariaPressed = 'false';
  tap();
  rename(button);
  expect(tap()).toBe(true);
});

it('drops a tap that would repeat or undo an action that has just succeeded, but not one that has failed', () => {
  tap();
  const finish = actionOfLastTap();
  wait(20_000);
  finish();
  expect(tap()).toBe(false);
  wait(600);
  expect(tap()).toBe(true);
  actionOfLastTap();
  expect(tap()).toBe(true);
});
