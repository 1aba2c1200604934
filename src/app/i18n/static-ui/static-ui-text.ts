import { inject } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { translateStaticUiText } from './translate';

/** For what the translation in place doesn't reach, such as a dialog's heading: `say('Criar clube')`. */
export function staticUiText(): (portuguese: string) => string {
  const { language } = inject(AppLanguageService);
  return (portuguese) => translateStaticUiText(portuguese, language()) ?? portuguese;
}
