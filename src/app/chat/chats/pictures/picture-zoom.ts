interface Point {
  readonly x: number;
  readonly y: number;
}

const largestScale = 5;
/** Up to this scale, the image counts as not zoomed. */
const almostOne = 1.01;
const margin = 18;

const clampImagePreviewScale = (scale: number): number => Math.min(largestScale, Math.max(1, scale));

const middleOf = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
const distanceOf = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);
const clamp = (value: number, limit: number): number => Math.min(limit, Math.max(-limit, value));

/** Two fingers zoom the image, and one moves it. Sets the style directly, because change detection is too slow here. */
export function pictureZoom(dialog: HTMLElement) {
  const pointers = new Map<number, Point>();
  let scale = 1;
  let offset: Point = { x: 0, y: 0 };
  let pinch = { scale: 1, distance: 1, imagePoint: offset };
  let pan = { from: offset, offset };

  const centre = (): Point => {
    const { left, top, width, height } = dialog.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  };

  function begin(): void {
    const [first, second] = [...pointers.values()];
    if (first && second) {
      const [middle, origin] = [middleOf(first, second), centre()];
      const imagePoint = { x: (middle.x - origin.x - offset.x) / scale, y: (middle.y - origin.y - offset.y) / scale };
      pinch = { scale, distance: Math.max(1, distanceOf(first, second)), imagePoint };
    } else if (first) {
      pan = { from: first, offset };
    }
  }

  function draw(isSettling: boolean): void {
    const picture = dialog.querySelector('img');
    if (!picture) return;
    const limit = (size: number, room: number) => Math.max(0, (size * scale - room) / 2 + margin);
    offset = {
      x: clamp(offset.x, scale > 1 ? limit(picture.offsetWidth, dialog.clientWidth) : 0),
      y: clamp(offset.y, scale > 1 ? limit(picture.offsetHeight, dialog.clientHeight) : 0),
    };
    picture.style.transition = isSettling ? 'transform 160ms ease-out' : 'none';
    picture.style.transform = `translate(${offset.x}px, ${offset.y}px) scale(${scale})`;
    dialog.classList.toggle('zoomed', scale > almostOne);
  }

  return {
    down(event: PointerEvent): void {
      if ((event.target as Element).closest('button') || event.button > 0) return;
      event.preventDefault();
      // `setPointerCapture` throws an error if the finger has just been lifted.
      if (dialog.isConnected) tryTo(() => dialog.setPointerCapture(event.pointerId));
      pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      if (pointers.size <= 2) begin();
    },
    move(event: PointerEvent): void {
      if (!pointers.has(event.pointerId)) return;
      event.preventDefault();
      pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      const [first, second] = [...pointers.values()];
      if (first && second) {
        const [middle, origin] = [middleOf(first, second), centre()];
        scale = clampImagePreviewScale((pinch.scale * distanceOf(first, second)) / pinch.distance);
        offset = {
          x: middle.x - origin.x - pinch.imagePoint.x * scale,
          y: middle.y - origin.y - pinch.imagePoint.y * scale,
        };
      } else if (first && scale > 1) {
        offset = { x: pan.offset.x + first.x - pan.from.x, y: pan.offset.y + first.y - pan.from.y };
      } else return;
      draw(false);
    },
    end(event: PointerEvent): void {
      if (!pointers.delete(event.pointerId)) return;
      event.preventDefault();
      if (scale <= almostOne) {
        scale = 1;
        offset = { x: 0, y: 0 };
      }
      begin();
      draw(true);
    },
  };
}

function tryTo(work: () => void): void {
  try {
    work();
  } catch {
    // The gesture also works without pointer capture.
  }
}
