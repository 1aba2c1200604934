import { effect, inject, Injectable, Pipe, signal, type PipeTransform } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { firstScreenStands } from '../core/tools/first-screen';
import type { translateRefusal } from './static-ui/refusals';

/** Loads the translations only for other languages than Portuguese, after the first screen. */
@Injectable({ providedIn: 'root' })
class RefusalTexts {
  readonly language = inject(AppLanguageService).language;
  readonly translate = signal<typeof translateRefusal | undefined>(undefined);

  constructor() {
    const hasBegun = firstScreenStands();
    const loading = effect(() => {
      if (this.language() === 'pt-PT' || !hasBegun()) return;
      loading.destroy();
      // If they fail to load, errors stay in Portuguese.
      import('./static-ui/refusals').then(
        (refusals) => this.translate.set(refusals.translateRefusal),
        () => undefined,
      );
    });
  }
}

/** Translates errors of services, which are in Portuguese, to the user's language. */
@Pipe({ name: 'refusal', pure: false })
export class RefusalPipe implements PipeTransform {
  private readonly texts = inject(RefusalTexts);

  /** Returns an unknown text unchanged. */
  transform(text: string): string {
    const language = this.texts.language();
    return (language !== 'pt-PT' && this.texts.translate()?.(text, language)) || text;
  }
}
