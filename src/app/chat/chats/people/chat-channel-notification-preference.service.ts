import { effect, inject, Injectable } from '@angular/core';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import { Refusal } from '../../../core/connection/refusal';

import {
  mapChatChannelPreference,
  type ChatNotificationLevel,
} from '../../../core/data/chat/chat-channel-preference.record';
import { collectionNames, userPath } from '../../../core/data/collections';
import { serverTime } from '../../../core/data/document';
import { DocumentStore } from '../../../core/data/document-store';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { CurrentUserService } from '../../../core/session/current-user.service';

const defaultLevel: ChatNotificationLevel = 'mentions';

const preferencesOf = (userId: string): string => `${userPath(userId)}/${collectionNames.chatChannelPreferences}`;

@Injectable({ providedIn: 'root' })
export class ChatChannelNotificationPreferenceService {
  private readonly store = inject(DocumentStore);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly isConfigured = inject(FirebaseReadService).isConfigured();
  private readonly levels = cellOfUser<ReadonlyMap<string, ChatNotificationLevel>>(() => new Map());

  constructor() {
    effect((onCleanup) => {
      const userId = this.currentUser()?.id;
      if (!userId || !this.isConfigured) return;
      const stop = this.store.listen(
        { collection: preferencesOf(userId) },
        (documents) => {
          const stored = documents.map(({ id, fields }) => mapChatChannelPreference(id, fields));
          this.levels.set(new Map(stored.map(({ channelId, level }) => [channelId, level])));
        },
        // After an error, the last known settings stay in use.
        () => undefined,
      );
      onCleanup(stop);
    });
  }

  readonly getLevel = (channelId: string, otherwise = defaultLevel): ChatNotificationLevel =>
    this.levels().get(channelId.trim()) ?? otherwise;

  /** Makes an optimistic update, which a failure undoes. */
  async setLevel(channel: string, level: ChatNotificationLevel): Promise<void> {
    const channelId = channel.trim();
    const userId = this.currentUser()?.id;
    // The id becomes part of a path, so it must not contain "/".
    if (!channelId || channelId.includes('/') || !userId || !this.isConfigured) {
      throw new Refusal(chatRefusals, 'notificationsNotSaved');
    }
    const former = this.levels().get(channelId);
    this.put(channelId, level);
    try {
      const fields = { userId, channelId, level, updatedAt: serverTime };
      await this.store.commit([{ kind: 'replace', path: `${preferencesOf(userId)}/${channelId}`, fields }]);
    } catch (error) {
      if (this.currentUser()?.id === userId) this.put(channelId, former);
      throw error;
    }
  }

  private put(channelId: string, level: ChatNotificationLevel | undefined): void {
    this.levels.update((held) => {
      const next = new Map(held);
      if (level) next.set(channelId, level);
      else next.delete(channelId);
      return next;
    });
  }
}
