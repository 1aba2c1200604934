import { effect, inject, untracked } from '@angular/core';

import { isChangeLate } from '../core/connection/late-rows';
import { AppLanguageService } from '../core/language/app-language.service';
import { DialogsService } from './dialogs.service';
import { lateRowsTexts } from './late-rows.texts';

/** Shows a toast while a change waits for documents that the server still has to derive. */
export function tellOfLateRows(): void {
  const dialogs = inject(DialogsService);
  const languages = inject(AppLanguageService);
  effect((onCleanup) => {
    if (!isChangeLate()) return;
    const isOver = new Promise<void>((resolve) => onCleanup(resolve));
    void dialogs.toast(
      untracked(() => languages.resolve(lateRowsTexts)),
      isOver,
    );
  });
}
