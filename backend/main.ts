import type { AddressInfo } from 'node:net';

import { createBackend, openAppWorld } from './backend';
import { meterOf } from './hosted/meter';

const port = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);
const world = openAppWorld(process.env['TOVALO_SEED'], process.env['TOVALO_DATA']);
if (process.env['TOVALO_METER']) world.meter = meterOf(world);
const backend = createBackend(world);

backend.listen(port, '127.0.0.1', () => {
  console.log(`The local backend listens on http://127.0.0.1:${(backend.address() as AddressInfo).port}`);
});
