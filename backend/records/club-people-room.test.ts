import { expect, it } from 'vitest';

import { isFields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';

it('leaves out the players who left longest ago once the list of a club is nearly full', () => {
  const { world } = openWorld();
  const [leagueId, path] = ['liga-de-verao', 'clubPeople/clube-marlume'];
  const entryOf = (season: number) => ({
    name: 'Joana',
    avatarUrl: `https://files.test/${'x'.repeat(450)}`,
    leagueIds: [leagueId],
    divisionIds: [`${leagueId}-season-${season}-division-1`],
  });
  const addPeople = (count: number, season: number) =>
    world.serve((draft) => {
      const added = Array.from({ length: count }, (_, index) => [`s${season}-${index}`, entryOf(season)]);
      draft.layOver(path, Object.fromEntries(added));
    });
  const lockRoster = (season: number) =>
    world.serve((draft) => {
      draft.set(`seasons/${leagueId}-season-${season}`, { leagueId, status: 'active', rosterLockedAt: 'now' });
    });
  const people = () => Object.entries(world.documents.get(path)!.fields);
  const countOf = (season: number) => people().filter(([id]) => id.startsWith(`s${season}-`)).length;

  addPeople(400, 20);
  addPeople(400, 21);
  world.serve((draft) => draft.layOver(path, { gone: null, admin: { ...entryOf(1), runsClub: true } }));
  const others = people().filter(([id, entry]) => !/^s\d/.test(id) && isFields(entry));
  lockRoster(22);
  expect([countOf(20), countOf(21)]).toEqual([400, 400]);

  addPeople(400, 29);
  lockRoster(30);
  expect(countOf(20)).toBeLessThan(250);
  expect([countOf(21), countOf(29)]).toEqual([400, 400]);
  expect(people().filter(([id]) => !/^s\d/.test(id))).toEqual(others);
});
