import type { Server } from 'node:http';

import { accountRoutes } from './accounts/account.routes';
import { storeOnDisk } from './disk/store-on-disk';
import { documentRoutes } from './documents/document.routes';
import { fileRoutes } from './files/file.routes';
import { functionRoutes } from './functions/function.routes';
import { hookRoutes } from './hooks/hook.routes';
import { createLocalServer } from './http/server';
import { mailRoutes } from './mails/mail.routes';
import { isSeed, seeds } from './seeds/seeds';
import { appProjectId, World } from './world';

const routes = [accountRoutes, documentRoutes, fileRoutes, functionRoutes, hookRoutes, mailRoutes].flat();

/** The world in which the app runs: with seed data, or loaded from a folder. */
export function openAppWorld(seed = 'clube', folder?: string): World {
  if (!isSeed(seed)) throw new Error(`Unknown seed "${seed}". Use one of: ${Object.keys(seeds).join(', ')}.`);
  const world = new World(appProjectId);
  const seedWorld = () => seeds[seed](world, new Date());
  if (folder) storeOnDisk(world, folder, seedWorld);
  else seedWorld();
  return world;
}

export const createBackend = (app: World): Server => createLocalServer(routes, new Map([[app.projectId, app]]));
