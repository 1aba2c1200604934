import { Draft } from '../documents/documents';
import { World } from '../world';
import { seeds, type SeedName } from './seeds';

interface LaidSeed {
  readonly world: World;
  readonly hour: string;
}

/** A cache of seeded worlds, valid for the current hour, because their dates are relative to the time of seeding. */
const laid = new Map<SeedName, LaidSeed>();

/** Copies a seed into an empty world, from the cache if possible: creating the large club takes seconds. */
export function laySeed(world: World, name: SeedName): void {
  const seeded = seededWorld(name);
  for (const account of seeded.accounts.all()) world.accounts.restore({ ...account });
  const draft = new Draft(world.documents);
  for (const { path, fields } of seeded.documents.all()) draft.set(path, fields);
  world.documents.apply(draft);
}

function seededWorld(name: SeedName): World {
  const now = new Date();
  const hour = now.toISOString().slice(0, 13);
  const known = laid.get(name);
  if (known?.hour === hour) return known.world;
  const world = new World(name);
  seeds[name](world, now);
  laid.set(name, { world, hour });
  return world;
}
