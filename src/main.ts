import { bootstrapApplication } from '@angular/platform-browser';

import { isBackendConfigured } from './app/core/connection/backend-connection';
import { startClock } from './app/core/tools/clock';
import { dropHastyTaps } from './app/core/tools/second-tap';
import { registerNativeBackButtonHandler } from './app/start/back-button';
import { fetchFirstPage } from './app/start/remembered-page';
import { RootComponent } from './app/start/root.component';
import { startupProviders } from './app/start/startup.providers';

async function start(): Promise<void> {
  const demo = isBackendConfigured() ? [] : (await import('./app/domain/demo/demo.providers')).demoProviders;
  await bootstrapApplication(RootComponent, { providers: [startupProviders, demo] });
}

fetchFirstPage();
registerNativeBackButtonHandler();
startClock(document);
dropHastyTaps();
start().catch((error: unknown) => console.error(error));
