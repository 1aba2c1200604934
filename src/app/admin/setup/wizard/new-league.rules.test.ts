import { expect, it } from 'vitest';

import { knownPeople } from '../../../core/data/people/known-people.rules';
import { parseImportPlayers } from './import-players.rules';
import {
  buildDivisions,
  buildFirstSeason,
  buildLeague,
  buildPlayers,
  structureOf,
  wantedLeagueId,
} from './new-league.rules';
import { defaultWizardFields, type WizardFields } from './wizard-fields';

const now = '2026-03-10T18:00:00.000Z';

function setUp(changes: Partial<WizardFields>, text: string) {
  const fields = { ...defaultWizardFields, leagueName: ' Liga de Verão 2026! ', ...changes };
  const players = parseImportPlayers(text, fields.divisionsCount ?? 1);
  const scene = { runId: 'run', fields, players, club: { id: 'club-a', name: 'Clube A' }, createdBy: 'olga', now };
  const league = buildLeague(wantedLeagueId('club-a', fields.leagueName, now), scene);
  const season = buildFirstSeason(league.id, now);
  return { league, season, players: buildPlayers(league, season.id, players) };
}

it('builds the ids of a league from its club and its name', () => {
  const { league, season, players } = setUp({ divisionsCount: 2 }, 'Ana Silva;ana;Ana@X.test;;2\nRui;;;fora;');
  expect([league.id, league.name, league.slug]).toEqual([
    'club-a--liga-de-verao-2026',
    'Liga de Verão 2026!',
    'liga-de-verao-2026',
  ]);
  expect(
    players.map(({ card, place }) => [card.id, place.id, place.userId, place.leagueStatus, card.activeLeagueIds]),
  ).toEqual([
    [
      'club-a__player__ana-silva-ana',
      'club-a--liga-de-verao-2026-season-1-division-2-ana-silva-ana',
      'local-player-club-a__player__ana-silva-ana',
      'active',
      ['club-a--liga-de-verao-2026'],
    ],
    [
      'club-a__player__rui',
      'club-a--liga-de-verao-2026-season-1-player-pool-rui',
      'local-player-club-a__player__rui',
      'inactive',
      [],
    ],
  ]);
  expect(players[0]?.place).toMatchObject({
    email: 'Ana@X.test',
    normalizedEmail: 'ana@x.test',
    accountStatus: 'invited',
  });
  const divisions = buildDivisions(season.id, league.structureSettings, 20);
  expect(divisions.at(-1)).toMatchObject({
    id: 'club-a--liga-de-verao-2026-season-1-player-pool',
    order: 3,
    maxPlayers: 20,
  });
  expect(wantedLeagueId('club-a', '!!!', now)).toBe(`club-a--league-${Date.parse(now)}`);
});

it('creates separate cards for equal names and addresses, and finds them again for the next league', () => {
  const four =
    'João Silva;;casa@x.test;;1\nJoão Silva;;CASA@x.test;;1\nJoão Silva;;b@x.test;;1\njoao silva;;b@x.test;;2';
  const { league, season, players } = setUp({}, `${four}\nCarla Pinto;;b@x.test;;1\njoao-silva;;;;1\nJoão Silva;;;;1`);
  const cards = players.map(({ card }) => card);
  for (const ids of [
    cards.map(({ id }) => id),
    players.map(({ place }) => place.id),
    players.map(({ place }) => place.userId),
  ]) {
    expect(new Set(ids).size).toBe(7);
  }
  // Only one of the players who share an address can be invited.
  expect(cards.map(({ accountStatus }) => accountStatus)).toEqual([
    'invited',
    'local',
    'invited',
    ...Array(4).fill('local'),
  ]);
  const people = knownPeople({ cards, accounts: [] });
  const same = parseImportPlayers(`Nuno;;b@x.test\n${four}`, 1, people);
  const next = buildPlayers({ ...league, id: 'b' }, season.id, same, cards);
  expect(next.map(({ card }) => card.id)).toEqual(['club-a__player__nuno', ...cards.slice(0, 4).map(({ id }) => id)]);
});

it('counts a league as ready only when every division is exactly full', () => {
  const oneDivision = { divisionsCount: 1, playersPerDivision: 2 };
  expect(setUp(oneDivision, 'A;;;;1\nB;;;;1').league).toMatchObject({
    setupStatus: 'divisions_ready',
    setupCompletedAt: now,
  });
  expect(setUp(oneDivision, 'A;;;;1').league).toMatchObject({
    setupStatus: 'players_imported',
    setupCompletedAt: undefined,
  });
  expect(setUp(oneDivision, 'A;;;;1\nB;;;;1\nC;;;;1').league.setupStatus).toBe('players_imported');
});

it('stores valid values, and defaults instead of invalid ones', () => {
  const entered = structureOf({
    ...defaultWizardFields,
    promotedPerDivision: 0,
    relegatedPerDivision: 1.5,
    pointsPerSet: null,
    preferredDaysCsv: '5,3,5,x,9,',
    courtNames: ['Campo 1', ' campo  1 ', '', 'Central'],
  });
  expect(entered).toMatchObject({ promotedPerDivision: 0, relegatedPerDivision: 3, pointsPerSet: 0 });
  expect(entered.scheduling.preferredDaysOfWeek).toEqual([5, 3, 5]);
  expect(entered.courts.map(({ id, name }) => `${id} ${name}`)).toEqual(['court-1 Campo 1', 'court-2 Central']);
  expect(structureOf({ ...defaultWizardFields, preferredDaysCsv: 'x' }).scheduling.preferredDaysOfWeek).toEqual([2, 4]);
});
