import type { World } from '../world';
import { seedEarlierClub } from './antigo';
import { daysFrom } from './calendar';
import { seedClub } from './clube';
import { seedLargeClub } from './grande';
import { addClub, addPeople, people } from './seeded-people';

export type SeedName = 'clube' | 'antigo' | 'grande' | 'vazio' | 'limpo';

type Seed = (world: World, now: Date) => void;

const inLargeCommits =
  (seed: Seed): Seed =>
  (world, now) => {
    world.isBeingLaid = true;
    seed(world, now);
    world.isBeingLaid = false;
  };

/** Functions that fill an empty world, with dates relative to `now`. */
export const seeds: Readonly<Record<SeedName, Seed>> = {
  clube: inLargeCommits(seedClub),
  antigo: inLargeCommits(seedEarlierClub),
  grande: inLargeCommits(seedLargeClub),

  vazio: (world, now) => {
    const founded = daysFrom(now, -1);
    world.serve((draft) => {
      addPeople(world, draft, [people.olga, people.nuno, people.plataforma], founded);
      addClub(draft, { id: 'clube-novo', name: 'Clube Novo', owner: people.olga }, founded);
    });
  },

  limpo: (world, now) => world.serve((draft) => addPeople(world, draft, [people.plataforma], now)),
};

export const isSeed = (name: unknown): name is SeedName => typeof name === 'string' && Object.hasOwn(seeds, name);
