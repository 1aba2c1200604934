import { inject, makeEnvironmentProviders, provideAppInitializer, DOCUMENT } from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize, type IonicConfig } from '@ionic/core/components';

/**
 * Like Ionic's own provider, without its modal and popover: they load with the first dialog, which opens the sign-in
 * page ten percent sooner.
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
