import { expect, it } from 'vitest';

import { FakeDocuments } from '../../../testing/fake-documents';
import { calendarWrites } from '../../core/data/competition/calendar.writes';
import { leagueStructureWrites } from '../../core/data/competition/league-structure.writes';
import { aSeason } from '../../core/data/competition/season.fixture';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { leagueWrites } from '../../core/data/leagues/league.writes';
import type { League, LeagueSetupStatus } from '../../core/data/leagues/league.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import { withPlannedStructure, withStructureInForce } from '../structure/structure-changes.rules';

const { structureSettings: settings } = aLeague();
const tablesBefore = settings.tableRankingSettings;
const save = (change: (stored: League) => League) => (documents: FakeDocuments) =>
  leagueStructureWrites(documents).saveLeagueStructure('liga', change);

/** All forms of the dashboard that change an existing league. */
const forms = {
  'new rules': save((stored) => withStructureInForce(stored, settings, 'now')),
  'planned rules': save((stored) =>
    withPlannedStructure(stored, { settings, tablesBefore, rulesChanged: true, entries: [], savedAt: 'now' }),
  ),
  calendar: (documents: FakeDocuments) =>
    calendarWrites(documents).startSeason({
      leagueId: 'liga',
      setupStatus: 'calendar_ready',
      setupUpdatedAt: 'now',
      settings,
      season: aSeason(),
      players: [],
      rounds: [],
      matches: [aMatch()],
    }),
  'name and colours': (documents: FakeDocuments) => leagueWrites(documents).changeLeague('liga', { name: 'Liga B' }),
};

// The status after each form.
it.each<[LeagueSetupStatus, afterRules: string, afterCalendar: string]>([
  ['setup_required', 'divisions_ready', 'calendar_ready'],
  ['players_imported', 'divisions_ready', 'calendar_ready'],
  ['divisions_ready', 'divisions_ready', 'calendar_ready'],
  ['calendar_ready', 'calendar_ready', 'calendar_ready'],
  ['active', 'active', 'calendar_ready'],
])('each form gives a league with the status "%s" the right next status', async (setupStatus, afterRules, calendar) => {
  const stored = { ...aLeague({ setupStatus }) };
  const found: Record<string, unknown> = {};
  for (const [name, write] of Object.entries(forms)) {
    const documents = new FakeDocuments({ 'leagues/liga': stored });
    await write(documents);
    found[name] = documents.written('leagues/liga')?.['setupStatus'] ?? setupStatus;
  }
  expect(found).toEqual({
    'new rules': afterRules,
    'planned rules': afterRules,
    calendar,
    'name and colours': setupStatus,
  });
});
