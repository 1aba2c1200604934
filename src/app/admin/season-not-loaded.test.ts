import { TestBed } from '@angular/core/testing';

import { refuseReads } from '../../testing/answered-reads';
import { hook } from '../../testing/backend-hooks';
import { openWorld } from '../../testing/open-world';
import { CodedError } from '../core/connection/failure.rules';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import { openLeagueTopic } from './admin-dashboard/open-league.topic';
import { matchesSeasonTopic } from './matches/matches-season.topic';
import { openPlayersSection } from './players/players-section.fixture';
import { structureLeagueTopic } from './structure/structure-league.topic';

openWorld();

beforeAll(() => hook('POST', 'reset', { seed: 'clube' }));

const known = {
  frame: true,
  matches: { known: true, showsError: false },
  rules: { known: true, showsError: false },
  divisions: { shown: 2, showsError: false },
};

// A failed read must not look like an empty season.
it.each([
  [undefined, known],
  [
    'matches',
    {
      frame: false,
      matches: { known: false, showsError: true },
      rules: { known: false, showsError: true },
      divisions: { shown: 2, showsError: false },
    },
  ],
  [
    'divisionMembers',
    {
      frame: true,
      matches: { known: false, showsError: true },
      rules: { known: false, showsError: true },
      divisions: { shown: 0, showsError: true },
    },
  ],
] as const)('shows no section as empty after reading %s has failed', async (failing, expected) => {
  const leagueId = 'liga-de-verao';
  if (failing) refuseReads(failing, new CodedError('unavailable'));
  const { lists } = await openPlayersSection(leagueId, { isRead: failing !== 'divisionMembers' });
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
  const [frame, matches, rules] = TestBed.runInInjectionContext(() => [
    openLeagueTopic(),
    matchesSeasonTopic(),
    structureLeagueTopic(),
  ]);
  expect({
    frame: frame.isPhaseKnown(),
    matches: { known: matches.isSeasonRead(), showsError: matches.seasonError() !== undefined },
    rules: {
      known: rules.isCounted() && !rules.whyNotLoaded(),
      showsError: (rules.whyPlayersNotLoaded() ?? rules.whyNotLoaded()) !== undefined,
    },
    divisions: { shown: lists.filteredDivisionRosterCards().length, showsError: lists.failure() !== undefined },
  }).toEqual(expected);
});
