import { computed, effect, inject, untracked } from '@angular/core';

import { AppLanguageService } from '../core/language/app-language.service';
import { ClubContextService } from '../core/selection/club-context.service';
import { safeLocalStorage } from '../core/tools/storage';
import { closedClubTexts } from './closed-clubs.texts';
import { DialogsService } from './dialogs.service';

const shownKey = (clubId: string) => `tovalo-told-disabled-${clubId}`;

/** The user's clubs that are suspended or have disabled the user's account, with texts that explain it. */
export function closedClubsTopic() {
  const { availableClubs, selectedClub } = inject(ClubContextService);
  const languages = inject(AppLanguageService);
  const dialogs = inject(DialogsService);
  const texts = computed(() => languages.resolve(closedClubTexts));

  const closedClubs = computed(() =>
    availableClubs().flatMap(({ id, name, closed }) => {
      if (!closed) return [];
      const { reason, since, ownerName } = closed;
      return { id, heading: texts()[reason](name), message: texts()[`${reason}Body`](ownerName), since };
    }),
  );

  return {
    closedClubs,
    /** Tells a user once who continues in another club, and could otherwise miss it. */
    tellOnce(): void {
      effect(() => {
        if (!selectedClub()) return;
        const news = closedClubs().find(({ id, since }) => safeLocalStorage.read(shownKey(id)) !== since);
        if (!news) return;
        safeLocalStorage.write(shownKey(news.id), news.since);
        const { heading, message } = news;
        void untracked(() => dialogs.confirm({ heading, message, confirm: texts().understood }));
      });
    },
  };
}
