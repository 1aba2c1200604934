import { TestBed } from '@angular/core/testing';

import { adviseSize } from '../../domain/season-changes/league-size.rules';
import { LeagueSizeNoticeComponent } from './league-size-notice.component';

it.each([
  [8, 8, ['players without a division']],
  [8, 7, ['another size']],
  [6, 8, ['another size']],
])('highlights the way that helps 8 players in 2 × %d, with %d substitutes', async (places, substitutes, way) => {
  const present = { divisionsCount: 2, playersPerDivision: places, roundsPerSeason: 7 };
  const notice = TestBed.createComponent(LeagueSizeNoticeComponent);
  notice.componentRef.setInput('advice', adviseSize(present, [8, 0]));
  notice.componentRef.setInput('takesSize', false);
  notice.componentRef.setInput('hasWaiting', true);
  notice.componentRef.setInput('substitutes', substitutes);
  const wanted: string[] = [];
  notice.componentInstance.waitingWanted.subscribe(() => wanted.push('players without a division'));
  notice.componentInstance.sizeWanted.subscribe(() => wanted.push('another size'));
  await notice.whenStable();
  const element = notice.nativeElement as HTMLElement;
  element.querySelectorAll<HTMLElement>('button:not(.quiet)').forEach((button) => button.click());
  expect(wanted).toEqual(way);
});
