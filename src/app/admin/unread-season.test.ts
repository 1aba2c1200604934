import { TestBed } from '@angular/core/testing';

import { hook } from '../../testing/backend-hooks';
import { readDivisions } from '../../testing/opened-league';
import { openWorld } from '../../testing/open-world';
import { CodedError } from '../core/connection/failure.rules';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../domain/seasons/season-context.service';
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
    'getMatchesForDivision',
    {
      frame: false,
      matches: { known: false, toldWhy: true },
      rules: { known: true, toldWhy: false },
      divisions: { shown: 2, toldWhy: false },
    },
  ],
  [
    'getDivisionMembersForDivision',
    {
      frame: true,
      matches: { known: true, toldWhy: false },
      rules: { known: false, toldWhy: true },
      divisions: { shown: 0, toldWhy: true },
    },
  ],
] as const)('calls nothing empty after %s has failed, in any section', async (failing, expected) => {
  const leagueId = 'liga-de-verao';
  const { lists } = await openPlayersSection(leagueId);
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
  if (failing) {
    vi.spyOn(TestBed.inject(FirebaseReadService), failing).mockRejectedValue(new CodedError('unavailable'));
    await readDivisions(TestBed.inject(SeasonContextService).getActiveSeasonForLeague(leagueId)!);
  }
  const [frame, matches, rules] = TestBed.runInInjectionContext(() => [
    openLeagueTopic(),
    matchesSeasonTopic(),
    structureLeagueTopic(),
  ]);
  expect({
    frame: frame.isPhaseKnown(),
    matches: { known: matches.isSeasonRead(), toldWhy: matches.seasonError() !== undefined },
    rules: { known: rules.isCounted(), toldWhy: rules.playersUnread() !== undefined },
    divisions: { shown: lists.filteredDivisionRosterCards().length, toldWhy: lists.failure() !== undefined },
  }).toEqual(expected);
});
