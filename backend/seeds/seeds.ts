import type { World } from '../world';
import { daysFrom } from './calendar';
import { seedClub } from './clube';
import { addClub, addPerson, people } from './people';

export type SeedName = 'clube' | 'vazio' | 'limpo';

/** Lays a seed into an empty world, its dates relative to `now`. */
export const seeds: Readonly<Record<SeedName, (world: World, now: Date) => void>> = {
  clube: seedClub,

  vazio: (world, now) => {
    const founded = daysFrom(now, -1);
    world.serve((draft) => {
      for (const someone of [people.olga, people.nuno, people.plataforma]) addPerson(world, draft, someone, founded);
      addClub(draft, { id: 'clube-novo', name: 'Clube Novo', owner: people.olga }, founded);
    });
  },

  limpo: (world, now) => world.serve((draft) => addPerson(world, draft, people.plataforma, now)),
};
