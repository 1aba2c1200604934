import { TestBed } from '@angular/core/testing';

import { answeredBy } from '../../../testing/answered-reads';
import { CurrentUserService } from '../../core/session/current-user.service';
import { aDivision } from '../../core/data/competition/division.fixture';
import { aSeason } from '../../core/data/competition/season.fixture';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { failureOf } from '../../core/data/live-records';
import { getDefaultLeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionService } from '../divisions/division.service';
import { SeasonContextService } from './season-context.service';

const seasonId = 'liga-season-1';

const season = (number: number, fields: Partial<Season> = {}) =>
  aSeason({ id: `liga-season-${number}`, name: `Época ${number}`, status: 'closed', ...fields });

const division = (order: number, name: string) =>
  aDivision({ id: `${seasonId}-stored-${name}`, seasonId, name, order, maxPlayers: 6 });

const withDivisions = (divisionsCount: number) =>
  TestBed.inject(LeagueContextService).setAvailableLeagues([
    aLeague({ id: 'liga', structureSettings: { ...getDefaultLeagueStructureSettings(), divisionsCount } }),
  ]);

describe('seasons', () => {
  const read = vi.fn<(leagueId: string) => Promise<Season[]>>();
  beforeEach(() => {
    vi.spyOn(TestBed.inject(FirebaseReadService), 'followSeasons').mockImplementation(answeredBy(read).follow);
  });

  it('are sorted by number, not as text', async () => {
    read.mockResolvedValue([season(9, { status: 'active' }), season(10, { status: 'active' }), season(2)]);
    const seasons = TestBed.inject(SeasonContextService);
    await seasons.refreshLeagueSeasons('liga');
    expect(seasons.getSeasonsForLeague('liga').map(({ name }) => name)).toEqual(['Época 10', 'Época 9', 'Época 2']);
    expect(seasons.getActiveSeasonForLeague('liga')?.name).toBe('Época 10');
  });

  it('report why they could not be loaded, and do not throw', async () => {
    read.mockRejectedValueOnce(new Error('sem rede')).mockRejectedValueOnce(undefined);
    const seasons = TestBed.inject(SeasonContextService);
    await seasons.refreshLeagueSeasons('liga');
    expect(seasons.getErrorForLeague('liga')).toBe('Falha ao carregar épocas: sem rede');
    expect(failureOf(seasons.answerForLeague('liga'))).toBe('sem rede');
    await seasons.refreshLeagueSeasons('liga');
    expect(seasons.getErrorForLeague('liga')).toBe('Erro ao carregar épocas.');
  });

  it('are removed when the user changes, even if they arrive later', async () => {
    const users = TestBed.inject(CurrentUserService);
    const seasons = TestBed.inject(SeasonContextService);
    users.setCurrentUser(aUserProfile({ id: 'ana' }));
    seasons.upsertSeason(season(1));
    let answer = (_seasons: Season[]): void => undefined;
    read.mockReturnValue(new Promise((resolve) => (answer = resolve)));
    const reload = seasons.refreshLeagueSeasons('liga');

    users.setCurrentUser(aUserProfile({ id: 'bruno' }));
    expect(seasons.getSeasonsForLeague('liga')).toEqual([]);
    answer([season(1)]);
    await reload;
    expect(seasons.getSeasonsForLeague('liga')).toEqual([]);
  });
});

describe('divisions', () => {
  it('are as many as in the settings: missing ones are added, duplicates and others are dropped', () => {
    withDivisions(5);
    const divisions = TestBed.inject(DivisionService);
    divisions.setSeasonDivisions(seasonId, [
      division(6, 'Sexta'),
      division(2, 'Segunda'),
      division(2, 'Dobro'),
      division(0, ' '),
      division(2.6, 'Terceira'),
    ]);
    const shown = divisions.getDivisionsForSeason(seasonId);
    expect(shown.map(({ order, name, maxPlayers }) => `${order} ${name} ${maxPlayers}`)).toEqual([
      '1 Divisão 1 6',
      '2 Segunda 6',
      '3 Terceira 6',
      '4 Divisão 4 8',
      '5 Divisão 5 8',
    ]);

    withDivisions(0);
    expect(divisions.getDivisionsForSeason(seasonId)).toEqual([]);
  });

  it('are derived from their ids if they are not loaded', () => {
    const divisions = TestBed.inject(DivisionService);
    expect(divisions.getDivisionById('liga-season-3-division-12')).toMatchObject({ order: 12, name: 'Divisão 12' });
    expect(divisions.getDivisionById('liga-season-3')).toBeUndefined();
  });
});
