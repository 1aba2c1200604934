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
  matches: { known: true, toldWhy: false },
  rules: { known: true, toldWhy: false },
  divisions: { shown: 2, toldWhy: false },
};

// What could not be read looks empty: a season with 34 results to validate had none.
it.each([
  [undefined, known],
  [
    'matches',
    {
      frame: false,
      matches: { known: false, toldWhy: true },
      rules: { known: false, toldWhy: true },
      divisions: { shown: 2, toldWhy: false },
    },
  ],
  [
    'divisionMembers',
    {
      frame: true,
      matches: { known: false, toldWhy: true },
      rules: { known: false, toldWhy: true },
      divisions: { shown: 0, toldWhy: true },
    },
  ],
] as const)('calls nothing empty after %s has failed, in any section', async (failing, expected) => {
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
    matches: { known: matches.isSeasonRead(), toldWhy: matches.seasonError() !== undefined },
    rules: {
      known: rules.isCounted() && !rules.unread(),
      toldWhy: (rules.playersUnread() ?? rules.unread()) !== undefined,
    },
    divisions: { shown: lists.filteredDivisionRosterCards().length, toldWhy: lists.failure() !== undefined },
  }).toEqual(expected);
});
