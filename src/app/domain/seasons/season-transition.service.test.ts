/*
 * Closes a season against a backend that the hooks reset and seed before each test, and checks
 * what the app then shows. The first test compares one snapshot of the league twice: right after
 * the close, and again after the writes are stored and the league is read back. The others cover
 * closes that go wrong: refused writes, a division whose matches could not be read, and members
 * that came without matches. In the last two the close must throw.
 */
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague, readDivisions } from '../../../testing/opened-league';
import { openWorld } from '../../../testing/world';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { SeasonContextService } from './season-context.service';
import { SeasonTransitionService } from './season-transition.service';

openWorld();
const leagueId = 'liga-de-verao';

/**
 * Flattens the state of several services into plain text and numbers, so that one `toEqual` covers
 * the whole result. Members are sorted, so their order within a division does not matter. A club
 * id that ends in `__ana` shows as `Ana Reis ana`.
 */
function league() {
  const seasons = TestBed.inject(SeasonContextService);
  const active = seasons.getActiveSeasonForLeague(leagueId);
  const divisions = TestBed.inject(DivisionService).getDivisionsForSeason(active?.id ?? '');
  return {
    seasons: seasons.getSeasonsForLeague(leagueId).map(({ name, status }) => `${name} ${status}`),
    divisions: divisions.map(({ id }) =>
      TestBed.inject(DivisionMembershipService)
        .getMembersForDivision(id)
        .map(({ displayName, clubPlayerId }) => `${displayName} ${clubPlayerId?.split('__').at(-1)}`)
        .sort(),
    ),
    days: divisions.map(({ preferredDaysOfWeek }) => preferredDaysOfWeek),
    pointsPerSet: TestBed.inject(LeagueContextService).getLeagueById(leagueId)?.structureSettings.pointsPerSet,
    totals: TestBed.inject(SeasonTransitionService).getLastSummaryForLeague(leagueId)?.totals,
  };
}

describe('closing a season', () => {
  let season: Season;
  beforeEach(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    season = await openLeague(leagueId);
  });

  it('opens the next one with everybody where the tables put them, also after a reload', async () => {
    const leagues = TestBed.inject(LeagueContextService);
    const current = leagues.getLeagueById(leagueId)!;
    // These settings are for the next season. Four promotions would not fit the single one in
    // `totals`, so the test also shows that players move by the numbers of the season that ends.
    leagues.updateLeague({
      ...current,
      nextSeasonStructureSettings: { ...current.structureSettings, pointsPerSet: 2, promotedPerDivision: 4 },
      nextSeasonDivisionSchedulingPreferences: [{ divisionOrder: 2, preferredDaysOfWeek: [5] }],
    });
    const transitions = TestBed.inject(SeasonTransitionService);
    expect(transitions.closeSeasonAndCreateNextWithTransitions(leagueId)?.toSeasonId).toBe(`${leagueId}-season-2`);

    // Ana and Bruno beat Carla and Duarte, Eva and Filipe beat Gil and Helena; names decide the rest.
    const opened = {
      seasons: ['Época 2 active', 'Época 1 closed'],
      divisions: [
        ['Ana Reis ana', 'Bruno Sá bruno', 'Carla Pinto carla', 'Eva Couto eva'],
        ['Duarte Luz duarte', 'Filipe Mota filipe', 'Gil Nunes gil', 'Helena Vaz helena'],
      ],
      days: [[], [5]],
      pointsPerSet: 2,
      totals: { promoted: 1, stayed: 6, relegated: 1 },
    };
    // Checked before any wait: the close changes the local state at once, and the writes follow.
    expect(league()).toEqual(opened);

    await transitions.whenStored(leagueId);
    await openLeague(leagueId);
    // The service gets a summary only from a close or from this read, so `totals` needs it after a
    // reload.
    await TestBed.inject(SeasonTransitionService).refreshLeagueSummary(leagueId);
    expect(league()).toEqual(opened);
  });

  it('tells whoever waits for it that the writes failed', async () => {
    const failed = vi.spyOn(console, 'error').mockReturnValue(undefined);
    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 20 });
    const transitions = TestBed.inject(SeasonTransitionService);
    transitions.closeSeasonAndCreateNextWithTransitions(leagueId);
    // The service logs the failure on a branch of the promise, so the one awaited here still
    // rejects.
    await expect(transitions.whenStored(leagueId)).rejects.toThrow();
    expect(failed).toHaveBeenCalled();
  });

  it('waits until every division could be read, so that nobody is left behind', async () => {
    // Only one read fails; further calls reach the real method. One division with an error is
    // enough to stop the close.
    vi.spyOn(TestBed.inject(FirebaseReadService), 'getMatchesForDivision').mockRejectedValueOnce(new Error('sem rede'));
    await readDivisions(season);
    expect(() => TestBed.inject(SeasonTransitionService).closeSeasonAndCreateNextWithTransitions(leagueId)).toThrow(
      'Não foi possível ler todas as divisões da época.',
    );
    // The check comes before the first change, so the season is still active and no second one
    // exists.
    expect(league().seasons).toEqual(['Época 1 active']);
  });

  it('does not take players without their matches for a table', async () => {
    const leagues = TestBed.inject(LeagueContextService).availableLeagues();
    TestBed.resetTestingModule();
    TestBed.inject(LeagueContextService).setAvailableLeagues(leagues);
    await TestBed.inject(SeasonContextService).refreshLeagueSeasons(leagueId);
    // Loads members alone. These new services have no matches from the backend, so their tables
    // would be sorted by name and not by results.
    for (const { id } of TestBed.inject(DivisionService).getDivisionsForSeason(season.id)) {
      await TestBed.inject(DivisionMembershipService).refreshDivisionMembers(id);
    }
    expect(() => TestBed.inject(SeasonTransitionService).closeSeasonAndCreateNextWithTransitions(leagueId)).toThrow(
      'Não foi possível ler todas as divisões da época.',
    );
  });
});
