import { TestBed } from '@angular/core/testing';

import { adviseSize } from '../../domain/season-changes/league-size.rules';
import { LeagueSizeNoticeComponent } from './league-size-notice.component';

it.each([
  [8, 8, 8, ['players without a division']],
  [8, 8, 7, ['another size']],
  [8, 6, 8, ['another size']],
  [15, 8, 1, ['players without a division']],
])('highlights the way that helps %d players in 2 × %d, with %d substitutes', async (...row) => {
  const [players, places, substitutes, way] = row;
  const present = { divisionsCount: 2, playersPerDivision: places, roundsPerSeason: 7 };
  const notice = TestBed.createComponent(LeagueSizeNoticeComponent);
  notice.componentRef.setInput('advice', adviseSize(present, [players, 0], substitutes));
  notice.componentRef.setInput('takesSize', false);
  notice.componentRef.setInput('hasWaiting', true);
  const wanted: string[] = [];
  notice.componentInstance.waitingWanted.subscribe(() => wanted.push('players without a division'));
  notice.componentInstance.sizeWanted.subscribe(() => wanted.push('another size'));
  await notice.whenStable();
  const element = notice.nativeElement as HTMLElement;
  element.querySelectorAll<HTMLElement>('button:not(.quiet)').forEach((button) => button.click());
  expect(wanted).toEqual(way);
});
