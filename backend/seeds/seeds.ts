import type { World } from '../world';

export type SeedName = 'clube' | 'vazio' | 'limpo';

/** Lays a seed into an empty world, its dates relative to `now`. */
export const seeds: Readonly<Record<SeedName, (world: World, now: Date) => void>> = {
  clube: () => undefined,
  vazio: () => undefined,
  limpo: () => undefined,
};
