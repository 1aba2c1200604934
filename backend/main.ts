import { accountRoutes } from './accounts/account.routes';
import { documentRoutes } from './documents/document.routes';
import { fileRoutes } from './files/file.routes';
import { functionRoutes } from './functions/function.routes';
import { hookRoutes } from './hooks/hook.routes';
import { createLocalServer } from './http/server';
import { seeds } from './seeds/seeds';
import { World } from './world';

const port = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);
const app = new World('tovalo-local');
seeds.clube(app, new Date());

const routes = [...accountRoutes, ...documentRoutes, ...fileRoutes, ...functionRoutes, ...hookRoutes];
createLocalServer(routes, new Map([[app.projectId, app]])).listen(port, '127.0.0.1', () => {
  console.log(`The local backend listens on http://127.0.0.1:${port}`);
});
