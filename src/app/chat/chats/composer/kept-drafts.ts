import { DestroyRef, inject, untracked } from '@angular/core';

import { CurrentUserService } from '../../../core/session/current-user.service';
import { sessionKeep } from '../../../core/tools/storage';
import type { Draft } from './draft.rules';

const keptKey = 'tovalo-drafts';

/** What was being written when the app had to start anew in this tab, as after a release: all but a chosen file. */
export function keptDrafts(): (userId: string | undefined) => ReadonlyMap<string, Draft> {
  const kept = sessionKeep.read(keptKey);
  sessionKeep.keep(keptKey, undefined);
  const { owner, drafts } = JSON.parse(kept ?? '{}') as { owner?: string; drafts?: [string, Draft][] };
  return (userId) => new Map(owner === userId ? drafts : []);
}

export function keepDraftsForNextStart(drafts: () => ReadonlyMap<string, Draft>): void {
  const { currentUser } = inject(CurrentUserService);
  const keep = () => {
    const written = [...untracked(drafts)].filter(([, { text }]) => text !== '');
    if (written.length === 0) return;
    const plain = written.map(([id, draft]) => [id, { ...draft, attachment: undefined }]);
    sessionKeep.keep(keptKey, JSON.stringify({ owner: untracked(currentUser)?.id, drafts: plain }));
  };
  addEventListener('pagehide', keep);
  inject(DestroyRef).onDestroy(() => removeEventListener('pagehide', keep));
}
