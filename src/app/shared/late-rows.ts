import { effect, inject, untracked } from '@angular/core';

import { isChangeLate } from '../core/connection/late-rows';
import { AppLanguageService } from '../core/language/app-language.service';
import { DialogsService } from './dialogs.service';
import { lateRowsTexts } from './late-rows.texts';

/** Says what somebody waits for whose change came before the server was ready for it, wherever they have made it. */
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
