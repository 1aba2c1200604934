import { expect, it } from 'vitest';

import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import { aDivision } from '../../../core/data/competition/division.fixture';
import { aSeason } from '../../../core/data/competition/season.fixture';
import { aLeague } from '../../../core/data/leagues/league.fixture';
import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match } from '../../../core/data/matches/match.record';
import { buildSetupLeagueListItem, type LeagueFacts } from './league-row.rules';

const division = {
  division: aDivision({ maxPlayers: 2 }),
  members: [aDivisionMember(), aDivisionMember()],
  matches: [],
};
const season = aSeason({ name: 'Época 1', status: 'active' });

const rowOf = (facts: Partial<LeagueFacts>) => {
  const row = buildSetupLeagueListItem({
    league: aLeague({ setupStatus: 'divisions_ready' }),
    activeSeason: season,
    hasClosedSeasons: false,
    recentlyClosed: false,
    loaded: true,
    rosterLocked: false,
    divisions: [division],
    poolCount: 0,
    now: new Date(2026, 4, 10, 12),
    ...facts,
  });
  const done = row.progressSteps.filter((step) => step.done).map(({ id }) => id);
  return [row.seasonLabel, row.setupStatusLabel, done.join(' '), row.seasonActionLabel, row.canCloseSeason].join(' | ');
};

const undated = aMatch({ id: 'undated' });
const [missed, coming] = ['2026-05-09', '2026-05-10'].map((scheduledDate) =>
  aMatch({ id: scheduledDate, scheduledDate, scheduledStartTime: '19:00' }),
) as [Match, Match];
const [played, open] = [aMatch({ status: 'final' }), aMatch({ status: 'confirmed' })];
it.each<[string, Partial<LeagueFacts>, string]>([
  ['full divisions', {}, 'Época 1 | Em preparação | structure players | Fechar Época | false'],
  [
    'one player too many',
    { divisions: [{ ...division, members: [...division.members, aDivisionMember()] }] },
    'Época 1 | Em preparação | structure | Fechar Época | false',
  ],
  [
    'locked rosters with gaps',
    { rosterLocked: true, divisions: [{ ...division, members: [] }] },
    'Época 1 | Plantéis confirmados | structure players roster | Fechar Época | false',
  ],
  [
    'an unfinished match',
    { divisions: [{ ...division, matches: [played, open] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | false',
  ],
  [
    'all matches finished',
    { divisions: [{ ...division, matches: [played] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | true',
  ],
  [
    'matches that were not played',
    { divisions: [{ ...division, matches: [played, missed, undated] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | true',
  ],
  [
    'a coming match',
    { divisions: [{ ...division, matches: [missed, coming] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | false',
  ],
  [
    'only matches without a date',
    { divisions: [{ ...division, matches: [undated] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | false',
  ],
  [
    'a rejected result',
    { divisions: [{ ...division, matches: [played, { ...missed, status: 'conflict' }] }] },
    'Época 1 | Época em curso | structure players roster calendar | Fechar Época | true',
  ],
  [
    'a season that was just closed',
    { recentlyClosed: true },
    'Época 1 | Época encerrada | structure players | Iniciar nova Época | false',
  ],
  [
    'only closed seasons',
    { activeSeason: undefined, hasClosedSeasons: true, divisions: [] },
    'Sem época ativa | Época encerrada |  | Iniciar nova Época | false',
  ],
  [
    'data that is still loading',
    { activeSeason: undefined, loaded: false, divisions: [] },
    'A sincronizar época ativa | Em preparação |  | Fechar Época | false',
  ],
])('describes a league with %s', (_, facts, row) => {
  expect(rowOf(facts)).toBe(row);
});
