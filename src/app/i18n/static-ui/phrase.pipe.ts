import { inject, Pipe, type PipeTransform } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import type { Phrase } from './phrase-values';
import { shownIn } from './translations';

/**
 * Translates a Portuguese text in a binding: `{{ saving() ? 'A guardar...' : 'Guardar' | phrase }}`. Names and numbers are
 * values: `{{ 'Abrir {0}' | phrase: club.name }}`. Never use it for what users have typed: a player may be called
 * "Domingo".
 */
@Pipe({ name: 'phrase', pure: false })
export class PhrasePipe implements PipeTransform {
  private readonly language = inject(AppLanguageService).language;

  transform<T extends Phrase | '' | null | undefined>(
    phrase: T,
    ...values: readonly unknown[]
  ): string | Exclude<T, Phrase> {
    return phrase ? shownIn(this.language(), phrase, ...values) : (phrase as Exclude<T, Phrase>);
  }
}
