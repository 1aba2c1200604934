import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { enterLeague } from '../../../testing/opened-league';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchPeopleService } from '../../domain/matches/match-people.service';
import { MatchService } from '../../domain/matches/match.service';
import { playerTopic } from './player.topic';

openWorld();

const divisionId = 'liga-de-verao-season-1-division-1';
const matchId = `${divisionId}-round-2-match-1`;

const eva = { substitutePlayerName: 'Eva Couto', substitutePlayerUserId: 'eva' };

async function choose(status: string, substitute: object = eva): Promise<void> {
  const { data } = await hook<{ data: object }>('GET', `documents/matches/${matchId}`);
  const request = { id: 'one', status, requestedAt: '2026-01-05T09:00:00.000Z', replacedPlayerName: 'Carla Pinto' };
  const substitutions = [{ ...request, ...substitute }];
  await hook('PUT', `documents/matches/${matchId}`, { ...data, substitutions });
}

it('lists a match of another division for its substitute, until another player replaces them', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await choose('assigned');
  await enterLeague('liga-de-verao', 'eva');
  const player = TestBed.runInInjectionContext(playerTopic);
  await TestBed.inject(LeagueDataSyncService).refreshLeague('liga-de-verao');
  const isMine = () => player.ownMatches().some(({ id }) => id === matchId);
  await vi.waitFor(() => expect(isMine()).toBe(true));
  expect(player.ownMatches().length).toBe(player.currentDivisionMatches().length + 1);
  const matches = TestBed.inject(MatchService);
  expect(matches.getMatchById(divisionId, matchId)).toBeDefined();
  expect(matches.getMatchesForDivision(divisionId)).toEqual([]);

  await choose('cancelled');
  await vi.waitFor(() => expect(isMine()).toBe(false));
  await choose('assigned');
  await vi.waitFor(() => expect(isMine()).toBe(true));
});

it('lists the match of a general substitute', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const [clubId, poolId] = ['clube-marlume', 'liga-de-verao-season-1-player-pool'];
  const card = { clubId, displayName: 'Nuno Lima', userId: 'nuno', accountStatus: 'active' };
  const place = { divisionId: poolId, clubPlayerId: `${clubId}__nuno`, leagueStatus: 'substitute', role: 'player' };
  await hook('PUT', `documents/clubPlayers/${clubId}__nuno`, card);
  await hook('PUT', `documents/divisionMembers/${poolId}-nuno`, place);
  const { displayName: substitutePlayerName, userId: substitutePlayerUserId } = card;
  await choose('assigned', { substitutePlayerName, substitutePlayerUserId, substitutePlayerId: place.clubPlayerId });
  await enterLeague('liga-de-verao', 'nuno');
  const player = TestBed.runInInjectionContext(playerTopic);
  await TestBed.inject(LeagueDataSyncService).refreshLeague('liga-de-verao');
  await vi.waitFor(() => expect(player.ownMatches().map(({ id }) => id)).toEqual([matchId]));
});

it('shows the current names of players of another division', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await choose('assigned');
  const card = 'documents/clubPlayers/clube-marlume__player__bruno';
  const { data } = await hook<{ data: object }>('GET', card);
  await hook('PUT', card, { ...data, displayName: 'Bruno Sá Neto' });
  await enterLeague('liga-de-verao', 'eva');
  const player = TestBed.runInInjectionContext(playerTopic);
  const people = TestBed.inject(MatchPeopleService);
  await TestBed.inject(LeagueDataSyncService).refreshLeague('liga-de-verao');
  const names = () => player.ownMatches().flatMap((match) => people.of(match).map(({ name }) => name));
  await vi.waitFor(() => expect(names()).toContain('Bruno Sá Neto'));
});
