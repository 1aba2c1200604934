import { expect, it } from 'vitest';

import { World } from './world';

it('refuses what the database refuses: a large document, also one that is not read, and a large commit', () => {
  const world = new World('limits');
  const long = 'x'.repeat(600_000);
  world.serve((draft) => draft.layOver('clubPeople/club', { ana: long }));
  expect(() => world.serve((draft) => draft.layOver('clubPeople/club', { rita: long }))).toThrow('larger than');
  const write = (count: number) => () =>
    world.serve((draft) => {
      for (let number = 0; number < count; number += 1) draft.set(`notes/${number}`, { long });
    });
  expect(write(15)).not.toThrow();
  expect(write(20)).toThrow('too big');
  expect(world.documents.list('notes')).toHaveLength(15);
});
