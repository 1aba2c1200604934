import { computed, effect, inject, untracked } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { ClubContextService } from '../core/selection/club-context.service';
import { localKeep } from '../core/tools/storage';
import { DialogsService } from './dialogs.service';
import { disabledAccountTexts } from './disabled-accounts.texts';

const shownKey = (clubId: string) => `tovalo-told-disabled-${clubId}`;

/** The clubs that have disabled the user's account, with texts that say whom to ask. */
export function disabledAccountsTopic() {
  const { availableClubs } = inject(ClubContextService);
  const languages = inject(AppLanguageService);
  const dialogs = inject(DialogsService);
  const texts = computed(() => languages.resolve(disabledAccountTexts));

  const accounts = computed(() =>
    availableClubs().flatMap(({ id, name, disabledAccount }) =>
      disabledAccount
        ? {
            id,
            heading: texts().heading(name),
            message: texts().message(disabledAccount.ownerName),
            since: disabledAccount.since,
          }
        : [],
    ),
  );

  return {
    accounts,
    /** Tells the user once, since they may continue in another club without noticing. */
    tellOnce(): void {
      effect(() => {
        const news = accounts().find(({ id, since }) => localKeep.read(shownKey(id)) !== since);
        if (!news) return;
        localKeep.keep(shownKey(news.id), news.since);
        const { heading, message } = news;
        void untracked(() => dialogs.confirm({ heading, message, confirm: texts().understood }));
      });
    },
  };
}
