import { computed, type Signal } from '@angular/core';

import type { ProfileTexts } from '../../../i18n/profile.texts';
import { availabilityCell, availabilityGridDays, type AvailabilityCell } from './availability-grid.rules';
import type { AvailabilityTopic } from './availability.topic';

/** A finger that moves further scrolls the grid. */
const tapTolerance = 8;

interface AvailabilityTouchGesture {
  readonly pointerId: number;
  readonly startX: number;
  readonly startY: number;
  readonly cell: AvailabilityCell;
  moved: boolean;
}

type Point = readonly [x: number, y: number];

/** A quick mouse crosses several cells between two events. */
function pointsOnTheWay([fromX, fromY]: Point, [toX, toY]: Point): Point[] {
  const steps = Math.ceil(Math.hypot(toX - fromX, toY - fromY) / 10) || 1;
  return Array.from({ length: steps }, (_, index) => {
    const part = (index + 1) / steps;
    return [fromX + (toX - fromX) * part, fromY + (toY - fromY) * part];
  });
}

export type AvailabilityPaintingTopic = ReturnType<typeof availabilityPaintingTopic>;

/** A mouse or pen paints over the grid; a finger taps single cells. */
export function availabilityPaintingTopic(
  { availabilitySaving, selection, paint }: AvailabilityTopic,
  texts: Signal<ProfileTexts>,
) {
  let paintsSelected: boolean | undefined;
  let lastPainted: AvailabilityCell | undefined;
  let lastPoint: Point = [0, 0];
  let tap: AvailabilityTouchGesture | undefined;

  function toggle(cell: AvailabilityCell): void {
    if (!availabilitySaving()) paint([cell], !selection().has(cell));
  }

  function startAvailabilityPaint(dayOfWeek: number, time: string, event: PointerEvent): void {
    if (availabilitySaving() || event.button !== 0) return;
    const cell = availabilityCell(dayOfWeek, time);
    if (event.pointerType === 'touch') {
      tap = { pointerId: event.pointerId, startX: event.clientX, startY: event.clientY, cell, moved: false };
      return;
    }
    event.preventDefault();
    lastPoint = [event.clientX, event.clientY];
    paintsSelected = !selection().has(cell);
    paintAvailabilityCell(cell);
  }

  function paintAvailabilityCell(cell: AvailabilityCell): void {
    if (paintsSelected === undefined || cell === lastPainted || availabilitySaving()) return;
    lastPainted = cell;
    paint([cell], paintsSelected);
  }

  function handleAvailabilityGridPointerMove(event: PointerEvent): void {
    if (tap?.pointerId === event.pointerId) {
      tap.moved ||= Math.hypot(event.clientX - tap.startX, event.clientY - tap.startY) > tapTolerance;
      return;
    }
    if (paintsSelected === undefined) return;
    for (const [x, y] of pointsOnTheWay(lastPoint, [event.clientX, event.clientY])) {
      const cell = document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-availability-cell]');
      const { availabilityDay, availabilityTime } = cell?.dataset ?? {};
      if (availabilityDay && availabilityTime) {
        paintAvailabilityCell(availabilityCell(Number(availabilityDay), availabilityTime));
      }
    }
    lastPoint = [event.clientX, event.clientY];
  }

  function cancelAvailabilityPaint(): void {
    tap = undefined;
    paintsSelected = undefined;
    lastPainted = undefined;
  }

  function stopAvailabilityPaint({ pointerId }: PointerEvent): void {
    if (tap?.pointerId === pointerId && !tap.moved) toggle(tap.cell);
    cancelAvailabilityPaint();
  }

  return {
    availabilityGridDays: computed(() =>
      availabilityGridDays.map((value) => ({ value, label: texts().formatWeekdayShort(value) })),
    ),
    isAvailabilityCellSelected: (dayOfWeek: number, time: string) => selection().has(availabilityCell(dayOfWeek, time)),
    availabilityCellAriaLabel: (dayOfWeek: number, time: string) => `${texts().formatWeekdayShort(dayOfWeek)}, ${time}`,
    toggleAvailabilityCell: (dayOfWeek: number, time: string) => toggle(availabilityCell(dayOfWeek, time)),
    startAvailabilityPaint,
    handleAvailabilityGridPointerMove,
    stopAvailabilityPaint,
    cancelAvailabilityPaint,
  };
}
