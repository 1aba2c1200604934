import { effect, inject, untracked } from '@angular/core';

import { failureText } from '../core/connection/failure-text';
import { lateError } from '../core/connection/one-at-a-time';
import { AppLanguageService } from '../core/language/app-language.service';
import { pageFailure, readyPage } from '../core/start/ready-page';
import { pause } from '../core/tools/time';
import { DialogsService } from './dialogs.service';
import { readyPageTexts } from './ready-page.texts';

const offeredForMs = 15_000;

/**
 * Offers a page that was ready only after its user had gone on. Tells users who still wait why a page does not open, and
 * users who have gone on what has failed since.
 */
export function offerReadyPage(): void {
  const dialogs = inject(DialogsService);
  const languages = inject(AppLanguageService);
  effect((onCleanup) => {
    const accept = readyPage();
    if (!accept) return;
    const isOver = new Promise<void>((resolve) => onCleanup(resolve));
    const { isReady, open: label } = untracked(() => languages.resolve(readyPageTexts));
    void dialogs.toast(isReady, Promise.race([isOver, pause(offeredForMs)]), { label, accept });
  });
  effect(() => {
    const failure = pageFailure();
    if (failure) void dialogs.toast(failureText(failure));
  });
  effect(() => {
    const error = lateError();
    if (error) void dialogs.toast(untracked(() => languages.resolve(readyPageTexts)).failedBefore(error.text));
  });
}
