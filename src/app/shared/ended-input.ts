import { inject, untracked } from '@angular/core';

import { isAccessRefused } from '../core/connection/failure.rules';
import { expectRefusals } from '../core/connection/late-rows';
import { withPatience } from '../core/connection/patience';
import { collectionNames } from '../core/data/collections';
import { DocumentStore } from '../core/data/document-store';
import { leagueIdIn } from '../core/names/competition-id.rules';
import { OpenContextService } from '../core/selection/open-context.service';
import { KeptInputService } from '../core/session/kept-input';

const { chats, leagues, matches, trainingCoaches, trainingGroups } = collectionNames;

/** The collection of the record to which typed input belongs, by the first word of its name. */
const collectionOf: Readonly<Record<string, string>> = {
  message: chats,
  channel: chats,
  result: matches,
  coach: trainingCoaches,
  class: trainingGroups,
};
const leagueForm =
  /^(?:rules|divisions|player-list|chat-settings|emojis|friendly-match|channel-attempt|channel in) (\S+)/;

/** The user waits for the sign-out meanwhile. */
const patienceMs = 5000;

/**
 * Returns a function that forgets typed input that can't be used any more: another admin has deleted or archived its
 * record, or the match has a final result. Without a connection, all input stays.
 */
export function endedInputRemoval(): () => Promise<void> {
  const inputs = inject(KeptInputService);
  const store = inject(DocumentStore);
  const context = inject(OpenContextService);

  async function isLeagueGone(leagueId: string): Promise<boolean> {
    const { leagues: open, former = [] } = context.access();
    if ([...open, ...former].some(({ id }) => id === leagueId) || context.isLeagueClosed(leagueId)) return false;
    const path = `${leagues}/${leagueId}`;
    expectRefusals([path]);
    // A deleted league can't be read.
    return store.read(path).then((found) => !found, isAccessRefused);
  }

  async function isRecordGone(collection: string, id: string): Promise<boolean> {
    const found = await store.read(`${collection}/${id}`);
    const status = found?.fields['status'];
    // The user can still copy what they have written in an archived conversation.
    return !found || status === 'final' || (collection !== chats && status === 'archived');
  }

  async function hasEnded(name: string): Promise<boolean> {
    const [, leagueId] = leagueForm.exec(name) ?? [];
    if (leagueId) return isLeagueGone(leagueId);
    const [kind = '', ...ids] = name.split(' ');
    const [collection, id] = [collectionOf[kind], ids.at(-1)];
    // A new record has no id yet.
    if (!collection || !id) return false;
    if (collection === matches && (await isLeagueGone(leagueIdIn(id)))) return true;
    return isRecordGone(collection, id);
  }

  return async () => {
    if (!navigator.onLine) return;
    const forgetIfEnded = async (name: string): Promise<void> => {
      if (
        await withPatience(
          untracked(() => hasEnded(name)),
          patienceMs,
        )
      )
        inputs.inputNamed(name).set(undefined);
    };
    await Promise.allSettled(inputs.names().map(forgetIfEnded));
  };
}
