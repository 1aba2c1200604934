import type { Signal } from '@angular/core';

import { weekCell, type WeekCell } from './week-cells.rules';

interface PaintedWeek {
  readonly saving: Signal<boolean>;
  readonly selection: Signal<ReadonlySet<WeekCell>>;
  readonly paint: (cells: readonly WeekCell[], selected: boolean) => void;
}

interface WeekGridDay {
  readonly value: number;
  readonly label: string;
  /** Read out for each cell of the day. Defaults to the label. */
  readonly name?: string;
}

/** A finger that moves further than this (in px) scrolls the grid. */
const tapTolerance = 8;

interface TouchGesture {
  readonly pointerId: number;
  readonly startX: number;
  readonly startY: number;
  readonly cell: WeekCell;
  moved: boolean;
}

type Point = readonly [x: number, y: number];

/**
 * Returns points on the line between two positions of the pointer, because a fast mouse skips cells between two events.
 */
function pointsBetween([fromX, fromY]: Point, [toX, toY]: Point): Point[] {
  const steps = Math.ceil(Math.hypot(toX - fromX, toY - fromY) / 10) || 1;
  return Array.from({ length: steps }, (_, index) => {
    const part = (index + 1) / steps;
    return [fromX + (toX - fromX) * part, fromY + (toY - fromY) * part];
  });
}

export type WeekPaintingTopic = ReturnType<typeof weekPaintingTopic>;

/** A mouse or pen paints over several cells. A finger toggles single ones. */
export function weekPaintingTopic({ saving, selection, paint }: PaintedWeek, days: Signal<readonly WeekGridDay[]>) {
  let paintsSelected: boolean | undefined;
  let lastPainted: WeekCell | undefined;
  let lastPoint: Point = [0, 0];
  let tap: TouchGesture | undefined;

  function toggle(cell: WeekCell): void {
    if (!saving()) paint([cell], !selection().has(cell));
  }

  function startAvailabilityPaint(day: number, time: string, event: PointerEvent): void {
    if (saving() || event.button !== 0) return;
    const cell = weekCell(day, time);
    if (event.pointerType === 'touch') {
      tap = { pointerId: event.pointerId, startX: event.clientX, startY: event.clientY, cell, moved: false };
      return;
    }
    event.preventDefault();
    lastPoint = [event.clientX, event.clientY];
    paintsSelected = !selection().has(cell);
    paintAvailabilityCell(cell);
  }

  function paintAvailabilityCell(cell: WeekCell): void {
    if (paintsSelected === undefined || cell === lastPainted || saving()) return;
    lastPainted = cell;
    paint([cell], paintsSelected);
  }

  function handleAvailabilityGridPointerMove(event: PointerEvent): void {
    if (tap?.pointerId === event.pointerId) {
      tap.moved ||= Math.hypot(event.clientX - tap.startX, event.clientY - tap.startY) > tapTolerance;
      return;
    }
    if (paintsSelected === undefined) return;
    for (const [x, y] of pointsBetween(lastPoint, [event.clientX, event.clientY])) {
      const cell = document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-availability-cell]');
      const { availabilityDay, availabilityTime } = cell?.dataset ?? {};
      if (availabilityDay && availabilityTime) {
        paintAvailabilityCell(weekCell(Number(availabilityDay), availabilityTime));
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
    availabilityGridDays: days,
    isAvailabilityCellSelected: (day: number, time: string) => selection().has(weekCell(day, time)),
    availabilityCellAriaLabel: ({ label, name = label }: WeekGridDay, time: string) => `${name}, ${time}`,
    toggleAvailabilityCell: (day: number, time: string) => toggle(weekCell(day, time)),
    startAvailabilityPaint,
    handleAvailabilityGridPointerMove,
    stopAvailabilityPaint,
    cancelAvailabilityPaint,
  };
}
