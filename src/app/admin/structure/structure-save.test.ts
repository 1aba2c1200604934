import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague } from '../../../testing/opened-league';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import { localDate } from '../../core/tools/calendar.rules';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { AdminStructureSectionComponent } from './admin-structure-section.component';
import { structureLeagueTopic } from './structure-league.topic';
import { structureSaveTopic } from './structure-save.topic';
import { structureTexts } from './structure.texts';
import { workingCopyTopic } from './working-copy.topic';

openWorld();

const leaguePath = 'documents/leagues/liga-de-verao';
const storedLeague = async () => (await hook<{ data: Record<string, unknown> }>('GET', leaguePath)).data;
/** During a season, the admin has to confirm that new rules only apply to the next one. */
async function saveForNextSeason(save: ReturnType<typeof structureSaveTopic>) {
  await save.requestSaveStructureSettings();
  expect(save.deferralOpen()).toBe(true);
  await save.confirmDeferredStructureSave();
}
const typed = (value: string) => ({ target: { value } }) as unknown as Event;

async function openStructure(leagueId = 'liga-de-verao') {
  await openLeague(leagueId);
  return TestBed.runInInjectionContext(() => {
    const texts = signal(structureTexts['pt-PT']);
    const league = structureLeagueTopic();
    const copy = workingCopyTopic(league, texts().courtName);
    return { league, copy, save: structureSaveTopic(league, copy, texts) };
  });
}

/** Stores rules for the next season on another device. */
async function planElsewhere(rules: Partial<LeagueStructureSettings>): Promise<void> {
  const other = await openPlayer('olga');
  await other.get(FirebaseDataService).saveLeagueStructure('liga-de-verao', (stored) => ({
    ...stored,
    nextSeasonStructureSettings: { ...stored.structureSettings, ...rules },
    nextSeasonStructureSettingsUpdatedAt: '2026-03-10T18:00:00.000Z',
  }));
}

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

it('stores rules for the next season while one is active', async () => {
  const { copy, save } = await openStructure();
  copy.updateStructureNumberField('roundsPerSeason', typed('5'));
  await saveForNextSeason(save);
  expect(copy.message()).toContain('guardadas para a próxima época');
  expect(save.canSaveStructure()).toBe(false);
  expect(await storedLeague()).toMatchObject({
    structureSettings: { roundsPerSeason: 3 },
    nextSeasonStructureSettings: { roundsPerSeason: 5 },
  });
});

it('asks for a weekday if the admin has switched off all', async () => {
  const { copy, save } = await openStructure();
  copy.togglePreferredDay(2);
  copy.togglePreferredDay(4);
  await save.requestSaveStructureSettings();
  expect([copy.shownError(), save.deferralOpen()]).toEqual(['Escolhe pelo menos um dia preferencial.', false]);
  copy.togglePreferredDay(1);
  expect(copy.shownError()).toBeNull();
  await saveForNextSeason(save);
  expect(await storedLeague()).toMatchObject({
    nextSeasonStructureSettings: { scheduling: { preferredDaysOfWeek: [1] } },
  });
});

it('refuses once if another admin has changed the same rule', async () => {
  const { copy, save } = await openStructure();
  copy.updateStructureNumberField('roundsPerSeason', typed('5'));
  await planElsewhere({ roundsPerSeason: 9 });
  await vi.waitFor(() => expect(copy.baseline().roundsPerSeason).toBe(9));
  await saveForNextSeason(save);
  expect(copy.error()).toBe(structureTexts['pt-PT'].rulesChanged);
  expect(await storedLeague()).toMatchObject({ nextSeasonStructureSettings: { roundsPerSeason: 9 } });
  await saveForNextSeason(save);
  expect(await storedLeague()).toMatchObject({ nextSeasonStructureSettings: { roundsPerSeason: 5 } });
});

it('stores the own edits next to the rules that another admin has just stored', async () => {
  const { copy, save } = await openStructure();
  copy.updateStructureNumberField('setsPerMatch', typed('5'));
  await planElsewhere({ roundsPerSeason: 9 });
  await vi.waitFor(() =>
    expect(copy.currentStructureSettings()).toMatchObject({ roundsPerSeason: 9, setsPerMatch: 5 }),
  );
  await saveForNextSeason(save);
  expect(copy.error()).toBeNull();
  expect(await storedLeague()).toMatchObject({ nextSeasonStructureSettings: { roundsPerSeason: 9, setsPerMatch: 5 } });
});

it('shows the number of divisions of another admin if only the answer to a save was lost', async () => {
  const { copy } = await openStructure();
  copy.updateStructureNumberField('divisionsCount', typed('3'));
  for (const divisionsCount of [3, 4]) {
    await planElsewhere({ divisionsCount });
    await vi.waitFor(() => expect(copy.baseline().divisionsCount).toBe(divisionsCount));
    TestBed.tick();
  }
  expect([copy.entries().length, copy.hasStructureChanges()]).toEqual([4, false]);
});

describe('a season without matches', () => {
  const nightPath = 'documents/leagues/liga-noturna';
  const nightLeague = async () => (await hook<{ data: Record<string, unknown> }>('GET', nightPath)).data;
  const second = 'liga-noturna-season-1-division-2';
  const placesIn = async (divisionId: string) => {
    const places = await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/divisionMembers');
    return places.filter(({ data }) => data['divisionId'] === divisionId).map(({ data }) => data['leagueStatus']);
  };
  const divisionIds = async () => (await hook<{ id: string }[]>('GET', 'collections/divisions')).map(({ id }) => id);

  async function openSmaller() {
    const structure = await openStructure('liga-noturna');
    expect(structure.league.takesRulesAtOnce()).toBe(true);
    structure.copy.updateStructureNumberField('divisionsCount', typed('1'));
    await structure.save.requestSaveStructureSettings();
    expect(structure.save.atOnceOpen()).toBe(true);
    return structure;
  }

  it('becomes smaller at once, and keeps every player', async () => {
    const before = await placesIn('liga-noturna-season-1-player-pool');
    const { copy, save } = await openSmaller();
    expect(save.consequences().join()).toContain('4 jogadores passam a suplentes: Eva Couto, ');
    await save.confirmDeferredStructureSave();
    expect(copy.error()).toBeNull();
    expect(await nightLeague()).toMatchObject({ structureSettings: { divisionsCount: 1 } });
    expect(await divisionIds()).not.toContain(second);
    expect(await placesIn(second)).toEqual([]);
    const pool = await placesIn('liga-noturna-season-1-player-pool');
    expect(pool.filter((status) => status === 'substitute')).toHaveLength(
      before.filter((status) => status === 'substitute').length + 4,
    );
    expect(save.canSaveStructure()).toBe(false);
  });

  it('gets new rules from an admin who has left the page open past midnight', async () => {
    const league = await nightLeague();
    await hook('PUT', nightPath, { ...league, structureSettings: { divisionsCount: 2, playersPerDivision: 4 } });
    const { copy, save } = await openStructure('liga-noturna');
    copy.updateStructureNumberField('roundsPerSeason', typed('5'));
    const tomorrow = new Date(Date.now() + 24 * 60 * 60_000);
    vi.useFakeTimers({ now: tomorrow, toFake: ['Date'] });
    try {
      await save.requestSaveStructureSettings();
      await save.confirmDeferredStructureSave();
      expect(copy.error()).toBeNull();
    } finally {
      vi.useRealTimers();
    }
    const scheduling = { startDate: localDate(tomorrow) };
    expect(await nightLeague()).toMatchObject({ structureSettings: { roundsPerSeason: 5, scheduling } });
  });

  it('makes substitutes of the players who are too many for smaller divisions', async () => {
    const { copy, save } = await openStructure('liga-noturna');
    copy.updateStructureNumberField('playersPerDivision', typed('3'));
    await save.requestSaveStructureSettings();
    expect(save.consequences().join()).toContain('2 jogadores passam a suplentes: ');
    await save.confirmDeferredStructureSave();
    expect(copy.error()).toBeNull();
    expect(await placesIn('liga-noturna-season-1-division-1')).toHaveLength(3);
    expect(await placesIn(second)).toHaveLength(3);
  });

  it('lowers the usual promotions for smaller divisions, but never raises them', async () => {
    const { copy } = await openStructure('liga-noturna');
    const movements = () => {
      const { promotedPerDivision, relegatedPerDivision } = copy.currentStructureSettings();
      return [promotedPerDivision, relegatedPerDivision];
    };
    copy.useSize({ divisionsCount: 1, playersPerDivision: 8, roundsPerSeason: 7 });
    expect(movements()).toEqual([1, 1]);
    copy.updateStructureNumberField('promotedPerDivision', typed('3'));
    copy.updateStructureNumberField('relegatedPerDivision', typed('3'));
    copy.useSize({ divisionsCount: 2, playersPerDivision: 4, roundsPerSeason: 3 });
    expect(movements()).toEqual([1, 1]);
  });

  it('moves its players to their new divisions, but none whom another admin has just moved', async () => {
    const { copy, save } = await openStructure('liga-noturna');
    const rosters = TestBed.inject(SeasonRosterService);
    const { reshapeSeason } = rosters;
    const apply = async () => {
      copy.useSize({ divisionsCount: 1, playersPerDivision: 8, roundsPerSeason: 7 });
      await save.requestSaveStructureSettings();
      expect(save.consequences()).toContain(
        '4 jogadores mudam de divisão: Eva Couto, Filipe Mota, Gil Nunes e Helena Vaz.',
      );
      await save.confirmDeferredStructureSave();
    };
    const pool = 'liga-noturna-season-1-player-pool';
    const other = (await openPlayer('olga')).get(SeasonRosterService);
    const [eva] = (await TestBed.inject(FirebaseReadService).getDivisionMembersForDivision(second))!;
    const reshape = vi.spyOn(rosters, 'reshapeSeason').mockImplementationOnce(async (...wanted) => {
      await other.movePlayer(eva!, { divisionId: pool, leagueStatus: 'substitute' });
      return reshapeSeason.apply(rosters, wanted);
    });
    await apply();
    expect(copy.error()).toContain(`Olga Dias passou ${eva!.displayName}`);
    expect(await placesIn(second)).toHaveLength(3);

    await other.movePlayer({ ...eva!, divisionId: pool, leagueStatus: 'substitute' }, eva!);
    await vi.waitFor(() => expect(save.consequences().join()).toContain('4 jogadores'));
    await apply();
    expect([copy.error(), await placesIn(second)]).toEqual([null, []]);
    expect(await placesIn('liga-noturna-season-1-division-1')).toEqual(Array(8).fill('active'));
    // After a lost answer, the same request succeeds again.
    await reshapeSeason.apply(rosters, reshape.mock.lastCall!);
  });

  it('does not change if another admin has just locked its rosters or changed its rules', async () => {
    const { copy, save } = await openSmaller();
    const other = await openPlayer('olga');
    await other.get(FirebaseDataService).saveLeagueStructure('liga-noturna', (stored) => ({
      ...stored,
      structureSettings: { ...stored.structureSettings, roundsPerSeason: 2 },
    }));
    await save.confirmDeferredStructureSave();
    expect(copy.error()).toBe(structureTexts['pt-PT'].liveRulesChanged);
    expect(copy.currentStructureSettings()).toMatchObject({ divisionsCount: 1, roundsPerSeason: 2 });

    await save.requestSaveStructureSettings();
    const season = TestBed.inject(SeasonContextService).getActiveSeasonForLeague('liga-noturna')!;
    await other.get(FirebaseDataService).upsertSeason({ ...season, rosterLockedAt: '2027-05-12T09:00:00.000Z' });
    await save.confirmDeferredStructureSave();
    expect(copy.error()).toBeTruthy();
    expect(await divisionIds()).toContain(second);
    expect(await placesIn(second)).toEqual(['active', 'active', 'active', 'active']);
  });

  it('gets courts and days at once while its rosters are locked, and other rules in the next season', async () => {
    const league = await nightLeague();
    const rules = league['structureSettings'] as object;
    // A court that was added earlier is only planned for the next season.
    const planned = { structureSettings: { ...rules, courts: [] }, nextSeasonStructureSettings: rules };
    await hook('PUT', nightPath, { ...league, ...planned });
    const seasonPath = 'documents/seasons/liga-noturna-season-1';
    const { data: season } = await hook<{ data: object }>('GET', seasonPath);
    await hook('PUT', seasonPath, { ...season, rosterLockedAt: '2027-05-12T09:00:00.000Z' });
    const { copy, save } = await openStructure('liga-noturna');
    copy.discard(); // The device keeps the edits of an earlier test.
    expect(copy.currentStructureSettings().courts).toEqual([]);

    copy.addCourt();
    copy.togglePreferredDay(5);
    await save.requestSaveStructureSettings();
    expect([copy.error(), save.deferralOpen()]).toEqual([null, false]);
    const calendar = { courts: [{ name: 'Campo 1' }], scheduling: { preferredDaysOfWeek: [2, 4, 5] } };
    expect(await nightLeague()).toMatchObject({ structureSettings: calendar, nextSeasonStructureSettings: calendar });

    copy.addCourt();
    copy.updateStructureNumberField('pointsPerSet', typed('7'));
    await saveForNextSeason(save);
    expect(copy.error()).toBeNull();
    const courts = [{ name: 'Campo 1' }, { name: 'Campo 2' }];
    expect(await nightLeague()).toMatchObject({
      structureSettings: { courts, pointsPerSet: 1 },
      nextSeasonStructureSettings: { courts, pointsPerSet: 7 },
    });

    copy.addCourt();
    const match = aMatch({ id: `${second}-round-1-match-1`, seasonId: 'liga-noturna-season-1', divisionId: second });
    await hook('PUT', `documents/matches/${match.id}`, match);
    await save.requestSaveStructureSettings();
    if (save.deferralOpen()) await save.confirmDeferredStructureSave();
    expect(await nightLeague()).toMatchObject({ structureSettings: { courts } });
    copy.discard();
  });

  it('gives a new court a name that no other court has', async () => {
    const { copy } = await openStructure('liga-noturna');
    copy.discard();
    copy.removeCourt(copy.currentStructureSettings().courts[0]!.id);
    copy.addCourt();
    expect(copy.currentStructureSettings().courts.map(({ name }) => name)).toEqual(['Campo 2', 'Campo 3']);
    copy.discard();
  });

  it.each([true, false])('leads to its substitutes if the admin may move players: %s', async (mayMove) => {
    const [eva] = (await hook<{ id: string; data: object }[]>('GET', 'collections/divisionMembers')).filter(
      ({ data }) => 'divisionId' in data && data.divisionId === second,
    );
    const substitute = { divisionId: 'liga-noturna-season-1-player-pool', leagueStatus: 'substitute' };
    await hook('PUT', `documents/divisionMembers/${eva!.id}`, { ...eva!.data, ...substitute });
    await openLeague('liga-noturna');
    vi.spyOn(TestBed.inject(DashboardRightsService), 'canMovePlayers').mockReturnValue(mayMove);
    const section = TestBed.createComponent(AdminStructureSectionComponent);
    const notice = () => section.nativeElement.querySelector('app-league-size-notice')?.textContent ?? '';
    await vi.waitFor(() => expect(notice()).toContain('Adicionar jogador'));
    expect(notice().includes('Ver quem está sem divisão')).toBe(mayMove);
  });

  it('refuses to move a player into a division that another admin has removed', async () => {
    await openSmaller().then(({ save }) => save.confirmDeferredStructureSave());
    const rosters = TestBed.inject(SeasonRosterService);
    const [place] = (await TestBed.inject(FirebaseReadService).getDivisionMembersForDivision(
      'liga-noturna-season-1-division-1',
    ))!;
    await expect(rosters.movePlayer(place!, { divisionId: second, leagueStatus: 'active' })).rejects.toThrow(
      'menos divisões',
    );
  });
});
