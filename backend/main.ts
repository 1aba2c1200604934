import type { AddressInfo } from 'node:net';

import { createBackend, openAppWorld } from './backend';

const port = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);
const backend = createBackend(openAppWorld(process.env['TOVALO_SEED'], process.env['TOVALO_DATA']));

backend.listen(port, '127.0.0.1', () => {
  console.log(`The local backend listens on http://127.0.0.1:${(backend.address() as AddressInfo).port}`);
});
