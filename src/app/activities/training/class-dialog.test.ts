import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { enterLeague } from '../../../testing/opened-league';
import { openDialog } from '../../../testing/touch';
import { mapClubAccount } from '../../core/data/clubs/club-account.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { ClubPlayer } from '../../core/data/people/club-player.record';
import { ClubContextService } from '../../core/selection/club-context.service';
import { ClassDialogComponent } from './class-dialog.component';
import { classesTopic } from './classes.topic';
import { joiningTopic } from './joining.topic';

openWorld();

it('asks for a place only when it is known who uses the account', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague('liga-de-verao', 'ana');
  TestBed.inject(ClubContextService).selectClub(mapClubAccount('clube-marlume', { name: 'Clube Marlume' }));
  let tellCards: (cards: readonly ClubPlayer[]) => void = () => undefined;
  vi.spyOn(TestBed.inject(FirebaseReadService), 'followOwnClubPlayers').mockImplementation((_, found) => {
    tellCards = found;
    return () => undefined;
  });
  const { classes, joining } = TestBed.runInInjectionContext(() => {
    const topic = classesTopic();
    return { classes: topic, joining: joiningTopic(topic, () => undefined) };
  });
  // Starts all queries, as the page does.
  classes.retry();
  await expect.poll(() => classes.openGroups().length).toBe(1);
  const fixture = TestBed.createComponent(ClassDialogComponent);
  fixture.componentRef.setInput('group', classes.openGroups()[0]);
  fixture.componentRef.setInput('classes', classes);
  fixture.componentRef.setInput('joining', joining);
  const dialog = await openDialog();
  const state = () =>
    [...dialog.querySelectorAll<HTMLButtonElement>('.app-dialog-foot button')].map(
      ({ disabled, textContent }) => `${textContent.trim()}${disabled ? ' (disabled)' : ''}`,
    );
  const { height } = dialog.getBoundingClientRect();
  expect(state()).toEqual(['Pedir entrada (disabled)']);
  tellCards([]);
  await expect.poll(state).toEqual(['Pedir entrada']);
  expect(dialog.getBoundingClientRect().height).toBe(height);
});
