import { bootstrapApplication } from '@angular/platform-browser';

import { RootComponent } from './app/core/start/root.component';
import { startupProviders } from './app/core/start/startup.providers';

bootstrapApplication(RootComponent, { providers: startupProviders }).catch((error: unknown) => console.error(error));
