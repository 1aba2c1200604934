import { effect, inject, Injector, runInInjectionContext } from '@angular/core';

import { untilLoaded } from '../core/connection/retries';
import { MatchResultFlowService } from '../domain/matches/match-result-flow.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/** Sends results that were submitted without a connection. The code is large, and most starts don't need it. */
export function sendLeftResults(player: PlayerTopic): void {
  const injector = inject(Injector);
  const { sent } = inject(MatchResultFlowService).unsent;
  const loading = effect(() => {
    if (sent().length === 0 || player.isLeagueOnItsWay()) return;
    loading.destroy();
    untilLoaded(() => import('./refused-results'))
      .then(({ followSentResults }) => runInInjectionContext(injector, () => followSentResults(player.language)))
      .catch((error: unknown) => console.error('Failed to send submitted results:', error));
  });
}
