import { effect, inject, Injectable, linkedSignal } from '@angular/core';

import { normalizeAppLanguage, type AppLanguage, type InLanguages } from './app-language';
import { preferredLanguage, preferredLanguageKey } from './preferred-language';
import { CurrentUserService } from '../session/current-user.service';
import { safeLocalStorage } from '../tools/storage';

/** The language of the user. It stays after they sign out. */
@Injectable({ providedIn: 'root' })
export class AppLanguageService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly followed = linkedSignal<string | undefined, AppLanguage>({
    source: () => this.currentUser()?.language,
    computation: (language, previous) =>
      language === undefined && previous
        ? previous.value
        : language === undefined
          ? preferredLanguage()
          : normalizeAppLanguage(language),
  });
  readonly language = this.followed.asReadonly();

  constructor() {
    effect(() => {
      safeLocalStorage.write(preferredLanguageKey, this.language());
      document.documentElement.lang = this.language();
    });
  }

  /** The entry for the current language. It reads a signal, so computed values follow the language. */
  resolve<T>(entries: InLanguages<T>): T {
    return entries[this.language()];
  }

  /** Returns the text in the current language. For single messages, which need no table of texts. */
  readonly translate = (portuguese: string, english: string, spanish: string): string =>
    this.resolve({ 'pt-PT': portuguese, 'en-GB': english, 'es-ES': spanish });
}

export type Translate = AppLanguageService['translate'];
