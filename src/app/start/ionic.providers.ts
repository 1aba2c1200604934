import { inject, makeEnvironmentProviders, provideAppInitializer, DOCUMENT } from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize, type IonicConfig } from '@ionic/core/components';

/**
 * What the kit's own provider sets up, less its modal and popover: these come with the first dialog, and the
 * sign-in page opens a tenth sooner without them.
 */
export const provideIonic = (config: IonicConfig & { readonly useSetInputAPI?: boolean }) =>
  makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideAppInitializer(() => {
      inject(DOCUMENT).documentElement.classList.add('ion-ce');
      initialize(config);
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
