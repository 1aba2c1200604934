import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { enterLeague } from '../../../testing/opened-league';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { playerTopic } from '../../shared/player/player.topic';
import { otherLeaguesTopic } from './other-leagues.topic';

openWorld();

const divisionId = 'liga-de-verao-season-1-division-1';

async function change(matchId: string, fields: object): Promise<void> {
  const path = `documents/matches/${divisionId}-${matchId}`;
  const { data } = await hook<{ data: object }>('GET', path);
  await hook('PUT', path, { ...data, ...fields });
}

it('finds the match of another league that waits for the player, or else the next one', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await enterLeague('liga-noturna', 'ana');
  await TestBed.inject(LeagueDataSyncService).refreshLeague('liga-noturna');
  const others = TestBed.runInInjectionContext(() => otherLeaguesTopic(playerTopic()));
  const found = () => others.matches().map(({ league, match, step }) => [league.name, match.id, step]);
  await expect.poll(found).toEqual([['Liga de Verão', `${divisionId}-round-2-match-1`, 'submit']]);

  await change('round-2-match-1', { status: 'final' });
  await expect.poll(found).toEqual([['Liga de Verão', `${divisionId}-round-3-match-1`, undefined]]);

  const eva = { substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva', replacedPlayerName: 'Ana Reis' };
  const request = { id: 'one', status: 'assigned', requestedAt: '2026-01-05T09:00:00.000Z' };
  await change('round-3-match-1', { substitutions: [{ ...request, ...eva }] });
  await expect.poll(found).toEqual([]);
  expect(others.isComing()).toBe(false);
});
