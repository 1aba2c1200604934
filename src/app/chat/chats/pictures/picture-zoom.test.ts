import { pictureZoom } from './picture-zoom';

/** An image of 300 px in the middle of a dialog of 400 px. */
function openPicture() {
  document.body.innerHTML = `
    <div style="position: fixed; inset: 0 auto auto 0; display: grid; place-items: center; width: 400px; height: 400px">
      <img style="width: 300px; height: 300px" />
    </div>`;
  const dialog = document.body.querySelector('div')!;
  const zoom = pictureZoom(dialog);
  const touch = (pointerId: number, clientX: number, clientY = 200) => {
    const event = new PointerEvent('pointermove', { pointerId, clientX, clientY, cancelable: true });
    Object.defineProperty(event, 'target', { value: dialog });
    return event;
  };
  return { ...zoom, touch, transform: () => dialog.querySelector('img')!.style.transform };
}
afterEach(() => (document.body.innerHTML = ''));

it('zooms up to five times with two fingers, moves with one, and returns to the centre at its normal size', () => {
  const { down, move, end, touch, transform } = openPicture();
  down(touch(1, 150));
  move(touch(1, 190));
  expect(transform()).toBe('');
  move(touch(1, 150));
  down(touch(2, 250));
  move(touch(1, 100));
  move(touch(2, 300));
  expect(transform()).toBe('translate(0px, 0px) scale(2)');
  end(touch(2, 300));
  move(touch(1, 400));
  // The image moves at most by half of its overflow, plus a margin.
  expect(transform()).toBe('translate(118px, 0px) scale(2)');
  down(touch(2, 300));
  move(touch(1, 4000));
  expect(transform()).toContain('scale(5)');
  move(touch(1, 301));
  end(touch(1, 301));
  expect(transform()).toBe('translate(0px, 0px) scale(1)');
});
