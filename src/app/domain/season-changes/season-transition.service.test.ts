import { TestBed } from '@angular/core/testing';

import { refuseReads } from '../../../testing/answered-reads';
import { hook } from '../../../testing/backend-hooks';
import { openLeague, readDivisions } from '../../../testing/opened-league';
import { openWorld } from '../../../testing/open-world';
import type { Season } from '../../core/data/competition/season.record';
import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { CodedError } from '../../core/connection/failure.rules';
import { DocumentStore } from '../../core/data/document-store';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { DivisionService } from '../divisions/division.service';
import { SeasonContextService } from '../seasons/season-context.service';
import { SeasonTransitionService } from './season-transition.service';

openWorld();

/** The backend stores the next transaction, but its response is lost. */
function loseNextResponse(): void {
  const documents = TestBed.inject(DocumentStore);
  const transaction = documents.transaction.bind(documents);
  vi.spyOn(documents, 'transaction').mockImplementationOnce(async (work) => {
    await transaction(work);
    throw new CodedError('deadline-exceeded');
  });
}

const leagueId = 'liga-de-verao';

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

  /** Like the dashboard: stores the settings, and shows them on this device. */
  async function planNextSeason(
    rules: Partial<LeagueStructureSettings> = { pointsPerSet: 2, promotedPerDivision: 4 },
  ): Promise<void> {
    const leagues = TestBed.inject(LeagueContextService);
    const current = leagues.getLeagueById(leagueId)!;
    const planned = {
      ...current,
      nextSeasonStructureSettings: { ...current.structureSettings, ...rules },
      nextSeasonDivisionSchedulingPreferences: [{ divisionOrder: 2, preferredDaysOfWeek: [5 as const] }],
      nextSeasonStructureSettingsUpdatedAt: '2026-08-01T10:00:00.000Z',
    };
    await TestBed.inject(FirebaseDataService).upsertLeague(planned);
    leagues.updateLeague(planned);
  }

  // Ana and Bruno beat Carla and Duarte, Eva and Filipe beat Gil and Helena. Equal players are sorted by name.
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

  async function reopen(): Promise<void> {
    await openLeague(leagueId);
    await TestBed.inject(SeasonTransitionService).refreshLeagueSummary(leagueId);
  }

  it.each<[string, () => Promise<unknown>]>([
    ['without an error', async () => undefined],
    ['after a denied write', () => hook('POST', 'fail', { call: 'commit', code: 'permission-denied' })],
    ['after a lost response', async () => loseNextResponse()],
  ])('opens the next one with promotions and relegations, %s', async (_when, disturb) => {
    vi.spyOn(console, 'error').mockReturnValue(undefined);
    await planNextSeason();
    const before = league();
    const transitions = TestBed.inject(SeasonTransitionService);
    await disturb();
    for (let tries = 0; tries < 2; tries++) {
      expect(transitions.closeSeasonAndCreateNextWithTransitions(leagueId)).toMatchObject({
        toSeasonId: `${leagueId}-season-2`,
        totals: opened.totals,
      });
      expect(league()).toEqual(before);
      if (
        await transitions.whenStored(leagueId).then(
          () => true,
          () => false,
        )
      )
        break;
      // The response was lost, but live queries show the new season.
      if (league().seasons.length > before.seasons.length) break;
      expect(league()).toEqual(before);
    }
    await reopen();
    expect(league()).toEqual(opened);
  });

  it('names in the preview who gets a lower division than the tables say, because the divisions are smaller', async () => {
    await planNextSeason({ divisionsCount: 3, playersPerDivision: 3 });
    const transitions = TestBed.inject(SeasonTransitionService);
    const preview = transitions.previewNextSeason(leagueId);
    expect(preview?.displaced).toEqual(['Carla Pinto', 'Gil Nunes', 'Helena Vaz']);
    transitions.closeSeasonAndCreateNextWithTransitions(leagueId);
    await transitions.whenStored(leagueId);
    await reopen();
    expect(league().divisions).toEqual([
      ['Ana Reis ana', 'Bruno Sá bruno', 'Eva Couto eva'],
      ['Carla Pinto carla', 'Duarte Luz duarte', 'Filipe Mota filipe'],
      ['Gil Nunes gil', 'Helena Vaz helena'],
    ]);
    expect(preview?.divisions.map(({ players }) => players)).toEqual([3, 3, 2]);
  });

  it('keeps substitutes and inactive players in the pool, season after season', async () => {
    const card = 'clube-marlume__player__nuno';
    await hook('PUT', `documents/clubPlayers/${card}`, {
      ...{ clubId: 'clube-marlume', displayName: 'Nuno Lima', userId: 'nuno', accountStatus: 'active' },
      activeLeagueIds: [leagueId],
    });
    const poolId = (number: number) => `${leagueId}-season-${number}-player-pool`;
    const waits = (displayName: string, fields: object) =>
      hook('PUT', `documents/divisionMembers/${poolId(1)}-${displayName}`, {
        ...{ divisionId: poolId(1), displayName, userId: `local-${displayName}`, role: 'player' },
        ...fields,
      });
    await waits('Nuno', { userId: 'nuno', clubPlayerId: card, leagueStatus: 'substitute' });
    await waits('Zita', { leagueStatus: 'inactive' });
    // Helena has left her division, and is a substitute now.
    const helena = `divisionMembers/${season.id}-division-2-helena`;
    const { data } = await hook<{ data: object }>('GET', `documents/${helena}`);
    const seasonRosterExit = {
      status: 'withdrawn',
      destination: 'substitute',
      effectiveAt: '2026-01-01T10:00:00.000Z',
    };
    await hook('PUT', `documents/${helena}`, { ...data, leagueStatus: 'substitute', seasonRosterExit });

    for (const number of [2, 3]) {
      await openLeague(leagueId);
      const transitions = TestBed.inject(SeasonTransitionService);
      transitions.closeSeasonAndCreateNextWithTransitions(leagueId);
      await transitions.whenStored(leagueId);
      const waiting = (await hook<{ data: Record<string, string> }[]>('GET', 'collections/divisionMembers'))
        .filter((place) => place.data['divisionId'] === poolId(number))
        .map((place) => `${place.data['displayName']} ${place.data['leagueStatus']}`);
      expect(waiting.sort()).toEqual(['Helena Vaz substitute', 'Nuno Lima substitute', 'Zita inactive']);
      expect(await hook('GET', `documents/clubPlayerLeagueMemberships/${card}__${leagueId}`)).toMatchObject({
        data: { status: 'active', placement: 'substitute', userId: 'nuno', seasonId: `${leagueId}-season-${number}` },
      });
    }
  });

  it.each([
    [
      'a result has changed',
      'round-1-match-1',
      { score: [6, 6].map((teamB) => ({ teamA: 1, teamB })) },
      'Um resultado mudou entretanto.',
      'Bruno Sá bruno',
    ],
    [
      'a match that was not played has a new date',
      'round-2-match-1',
      { scheduledDate: '2099-01-01' },
      'Um jogo mudou de data entretanto.',
      'Duarte Luz duarte',
    ],
  ])('changes nothing if %s since the tables were loaded', async (_, match, change, refusal, relegated) => {
    vi.spyOn(console, 'error').mockReturnValue(undefined);
    const path = `documents/matches/${season.id}-division-1-${match}`;
    const { data } = await hook<{ data: object }>('GET', path);
    const writes = TestBed.inject(FirebaseDataService);
    const { storeSeasonTransition } = writes;
    vi.spyOn(writes, 'storeSeasonTransition').mockImplementationOnce(async (transition) => {
      await hook('PUT', path, { ...data, ...change });
      return storeSeasonTransition(transition);
    });
    const transitions = TestBed.inject(SeasonTransitionService);
    const close = () => {
      transitions.closeSeasonAndCreateNextWithTransitions(leagueId);
      return transitions.whenStored(leagueId);
    };
    await expect(close()).rejects.toThrow(refusal);
    expect(league().seasons).toEqual(['Época 1 active']);

    await readDivisions(season);
    await close();
    await reopen();
    expect(league().divisions[1]).toContain(relegated);
  });

  it('fails until all divisions are loaded, so that no player is lost', async () => {
    refuseReads('matches', new Error('sem rede'));
    season = await openLeague(leagueId);
    expect(() => TestBed.inject(SeasonTransitionService).closeSeasonAndCreateNextWithTransitions(leagueId)).toThrow(
      'Não foi possível ler todas as divisões da época.',
    );
    expect(league().seasons).toEqual(['Época 1 active']);
  });

  it('fails if the players are loaded, but not their matches', async () => {
    const leagues = TestBed.inject(LeagueContextService).availableLeagues();
    TestBed.resetTestingModule();
    TestBed.inject(LeagueContextService).setAvailableLeagues(leagues);
    await TestBed.inject(SeasonContextService).refreshLeagueSeasons(leagueId);
    for (const { id } of TestBed.inject(DivisionService).getDivisionsForSeason(season.id)) {
      await TestBed.inject(DivisionMembershipService).refreshDivisionMembers(id);
    }
    expect(() => TestBed.inject(SeasonTransitionService).closeSeasonAndCreateNextWithTransitions(leagueId)).toThrow(
      'Não foi possível ler todas as divisões da época.',
    );
  });
});
