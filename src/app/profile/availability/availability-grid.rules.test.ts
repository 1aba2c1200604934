import type { PlayerAvailabilitySlot } from '../../core/data/competition/player-availability.record';
import {
  cellsOfSlots,
  gridSelectionToSlots,
  isGridRepresentableSlot,
  overlapsPreservedSlot,
  withoutEmptySlots,
} from './availability-grid.rules';

const slot = (dayOfWeek: number, startTime: string, endTime: string, active = true): PlayerAvailabilitySlot => ({
  id: 'slot',
  dayOfWeek,
  startTime,
  endTime,
  active,
});
const rangesOf = (...cells: string[]) => gridSelectionToSlots(new Set(cells)).map(({ id }) => id);

describe('the availability grid', () => {
  it('merges adjacent cells into one slot, Monday first', () => {
    expect(rangesOf('0|23:30', '1|09:30', '1|08:30', '1|08:00')).toEqual([
      'availability-1-0800-0900',
      'availability-1-0930-1000',
      'availability-0-2330-2400',
    ]);
    expect(gridSelectionToSlots(new Set(['0|23:30']))).toMatchObject([{ startTime: '23:30', endTime: '24:00' }]);
  });

  it('converts a slot to cells and back', () => {
    const cells = cellsOfSlots([slot(6, '22:30', '24:00')]);
    expect(cells).toEqual(['6|22:30', '6|23:00', '6|23:30']);
    expect(rangesOf(...cells)).toEqual(['availability-6-2230-2400']);
  });

  it.each([
    ['before the first row', slot(1, '07:00', '09:00')],
    ['between two rows', slot(1, '18:15', '19:45')],
    ['switched off', slot(1, '18:00', '19:00', false)],
    ['on no day of the week', slot(7, '18:00', '19:00')],
  ])('cannot show a slot that is %s', (_, stored) => {
    expect(isGridRepresentableSlot(stored)).toBe(false);
    expect(withoutEmptySlots([stored])).toEqual([stored]);
  });

  it('drops slots without a positive duration', () => {
    expect(withoutEmptySlots([slot(1, '20:00', '18:00'), slot(2, '20:00', '20:00')])).toEqual([]);
  });

  it.each([
    [slot(1, '08:00', '08:30'), true],
    [slot(1, '09:00', '09:30'), false],
    [slot(2, '08:00', '08:30'), false],
  ])('detects a painted slot that overlaps one outside the grid', (painted, expected) => {
    expect(overlapsPreservedSlot([painted], [slot(1, '07:00', '09:00')])).toBe(expected);
  });
});
