import { effect, inject, Injector, runInInjectionContext } from '@angular/core';

import { untilLoaded } from '../core/connection/retries';
import { ChatService } from '../domain/chat/chat.service';
import { MatchResultFlowService } from '../domain/matches/match-result-flow.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/** Sends unsent results, and tells the user about refusals. The code is large, and most starts don't need it. */
export function followUnsent(player: PlayerTopic): void {
  const injector = inject(Injector);
  const results = inject(MatchResultFlowService).unsent;
  const messages = inject(ChatService).unsent;
  const loading = effect(() => {
    const isNeeded = results.sent().length > 0 || messages.refused().length > 0;
    if (!isNeeded || player.isLeagueOnItsWay()) return;
    loading.destroy();
    untilLoaded(() => import('./refusals'))
      .then(({ tellRefusals }) => runInInjectionContext(injector, () => tellRefusals(player.language)))
      .catch((error: unknown) => console.error('Failed to follow unsent results and messages:', error));
  });
}
