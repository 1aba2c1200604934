import { inject } from '@angular/core';

import { collectionNames } from '../../core/data/collections';
import type { Unsubscribe } from '../../core/data/document';
import { DocumentStore } from '../../core/data/document-store';
import { mapLeague } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { sameFields } from '../../core/tools/lists';

/** Keeps a league's chat settings up to date while its chat is open. */
export function injectChatSettings(): (leagueId: string) => Unsubscribe {
  const store = inject(DocumentStore);
  const leagues = inject(LeagueContextService);

  return (leagueId) => {
    return store.listenToDocument(
      `${collectionNames.leagues}/${leagueId}`,
      (found) => {
        const known = leagues.getLeagueById(leagueId);
        if (!found || !known) return;
        const { chatSettings } = mapLeague(leagueId, found.fields);
        if (!sameFields(known.chatSettings, chatSettings)) leagues.updateLeague({ ...known, chatSettings });
      },
      // The last known settings stay in effect.
      () => undefined,
    );
  };
}
