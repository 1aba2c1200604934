import { aDivision } from '../../core/data/competition/division.fixture';
import { aLeague } from '../../core/data/leagues/league.fixture';
import {
  buildDivisionEntries,
  buildNextSeasonDivisionSchedulingPreferences,
  buildUpdatedDivisionsForSeason,
  haveSameRules,
  resizeEntries,
  withPlannedStructure,
} from './structure-changes.rules';
import { initialStructureSettings } from './structure-edits.rules';

const today = '2026-02-03';
const settings = { ...initialStructureSettings(today), divisionsCount: 2 };
const rule = { id: 'a', name: 'Fair play', description: '', trigger: 'custom', pointsDelta: 1, enabled: true } as const;

it.each([
  [' Fair play ', true],
  ['', false],
])('compares a rule with the name "%s"', (name, same) => {
  const before = { ...settings, adjustmentRules: [rule] };
  expect(haveSameRules({ ...settings, adjustmentRules: [{ ...rule, name }] }, before, today)).toBe(same);
});

it('uses the planned days of a division, or else its current ones, or else those of the league', () => {
  const divisions = [1, 2].map((order) =>
    aDivision({ id: `s-division-${order}`, order, preferredDaysOfWeek: order === 1 ? [5] : [] }),
  );
  const planned = [{ divisionOrder: 1, preferredDaysOfWeek: [6, 3] }];
  const entries = buildDivisionEntries('s', { ...settings, divisionsCount: 3 }, divisions, planned);
  expect(buildNextSeasonDivisionSchedulingPreferences(entries)).toEqual([
    { divisionOrder: 1, preferredDaysOfWeek: [3, 6] },
    { divisionOrder: 2, preferredDaysOfWeek: [] },
    { divisionOrder: 3, preferredDaysOfWeek: [2, 4] },
  ]);
  const [first, second] = resizeEntries('s', resizeEntries('s', entries, 1, [1]), 2, [1]);
  expect(first).toBe(entries[0]);
  expect(second).toEqual({
    divisionId: 's-next-season-division-2',
    divisionName: 'Divisão 2',
    preferredDaysOfWeek: [1],
  });
});

it('only changes the table settings of the active season', () => {
  const pending = { ...settings, divisionsCount: 5 };
  const league = aLeague({
    setupStatus: 'active',
    nextSeasonStructureSettings: pending,
    nextSeasonStructureSettingsUpdatedAt: 'before',
  });
  const tableRankingSettings = { ...settings.tableRankingSettings, leagueRanking: { enabled: true } };
  const tablesBefore = settings.tableRankingSettings;
  const edits = { settings: { ...settings, tableRankingSettings }, tablesBefore, entries: [], savedAt: 'now' };

  const shown = withPlannedStructure(league, { ...edits, rulesChanged: false });
  expect(shown.structureSettings).toEqual({ ...league.structureSettings, tableRankingSettings });
  expect(shown.nextSeasonStructureSettings).toEqual({ ...pending, tableRankingSettings });
  expect(shown.nextSeasonStructureSettingsUpdatedAt).toBe('before');

  const planned = withPlannedStructure(league, { ...edits, rulesChanged: true });
  expect(planned.structureSettings.divisionsCount).toBe(league.structureSettings.divisionsCount);
  expect(planned.nextSeasonStructureSettings).toEqual(edits.settings);
  expect(planned.nextSeasonStructureSettingsUpdatedAt).toBe('now');
});

it('only changes edited table settings, and keeps those that another admin has changed', () => {
  const { classificationTable: none, leagueRanking } = settings.tableRankingSettings;
  const showing = (shown: Partial<typeof none>) => ({
    ...settings,
    tableRankingSettings: { classificationTable: { ...none, ...shown }, leagueRanking },
  });
  const edits = { tablesBefore: settings.tableRankingSettings, rulesChanged: false, entries: [], savedAt: 'now' };
  const stored = aLeague({ structureSettings: showing({ showWins: true }) });
  const saved = withPlannedStructure(stored, { ...edits, settings: showing({ showAvatars: true }) });
  expect(saved.structureSettings).toEqual(showing({ showWins: true, showAvatars: true }));
});

it('keeps the names of existing divisions, and names new ones in the language of the admin', () => {
  const known = [aDivision({ id: 'd1', name: ' Ouro ', order: 1 })];
  const divisions = buildUpdatedDivisionsForSeason('liga-season-2', settings, known, (order) => `Division ${order}`);
  expect(divisions.map(({ id, name, maxPlayers }) => [id, name, maxPlayers])).toEqual([
    ['d1', 'Ouro', 8],
    ['liga-season-2-division-2', 'Division 2', 8],
  ]);
});
