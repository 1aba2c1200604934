import { computed, effect, inject, Injectable, signal } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';

export interface ActionToast {
  readonly tone: 'success' | 'error';
  readonly message: string;
}

const shownForMs = 4500;

/** The result of the last action in any section. The dashboard shows it in a toast. */
@Injectable()
export class ActionMessagesService {
  private readonly languages = inject(AppLanguageService);

  /** Whether a change of players is being saved. */
  readonly saving = signal(false);
  readonly message = signal<string | null>(null);
  readonly error = signal<string | null>(null);

  /** An error takes precedence over a success. */
  readonly actionToast = computed(
    (): ActionToast | null => {
      const [error, message] = [this.error(), this.message()];
      if (error) return { tone: 'error', message: error };
      return message ? { tone: 'success', message } : null;
    },
    { equal: (a, b) => a?.tone === b?.tone && a?.message === b?.message },
  );

  constructor() {
    effect((onCleanup) => {
      if (!this.actionToast()) return;
      const timer = setTimeout(this.dismissActionToast, shownForMs);
      onCleanup(() => clearTimeout(timer));
    });
  }

  readonly showResult = ({ message, error }: { readonly message?: string; readonly error?: string } = {}): void => {
    this.message.set(message ?? null);
    this.error.set(error ?? null);
  };
  /** Null removes the last message. */
  readonly showError = (error: string | null): void => this.showResult({ error: error ?? undefined });
  readonly dismissActionToast = (): void => this.showResult();

  readonly getAdminSectionAccessDeniedMessage = (): string =>
    this.languages.translate(
      'Não tens permissão para aceder a esta secção.',
      'You do not have permission to access this section.',
      'No tienes permiso para acceder a esta sección.',
    );
  readonly showAccessDenied = (): void => this.error.set(this.getAdminSectionAccessDeniedMessage());
}
