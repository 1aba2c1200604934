import { inject, Pipe, type PipeTransform } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { shownIn } from './translations';

/**
 * Translates a Portuguese text in a binding: `{{ saving() ? 'A guardar...' : 'Guardar' | phrase }}`. Never use it for
 * what users have typed: a player may be called "Domingo".
 */
@Pipe({ name: 'phrase', pure: false })
export class PhrasePipe implements PipeTransform {
  private readonly language = inject(AppLanguageService).language;

  transform<T extends string | null | undefined>(text: T): T | string {
    return text && shownIn(this.language(), text);
  }
}
