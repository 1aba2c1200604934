import { bootstrapApplication } from '@angular/platform-browser';

import { registerNativeBackButtonHandler } from './app/core/start/back-button';
import { RootComponent } from './app/core/start/root.component';
import { startupProviders } from './app/core/start/startup.providers';

registerNativeBackButtonHandler();
bootstrapApplication(RootComponent, { providers: startupProviders }).catch((error: unknown) => console.error(error));
