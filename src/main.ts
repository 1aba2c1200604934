import { bootstrapApplication } from '@angular/platform-browser';

import { registerNativeBackButtonHandler } from './app/start/back-button';
import { RootComponent } from './app/start/root.component';
import { startupProviders } from './app/start/startup.providers';

registerNativeBackButtonHandler();
bootstrapApplication(RootComponent, { providers: startupProviders }).catch((error: unknown) => console.error(error));
