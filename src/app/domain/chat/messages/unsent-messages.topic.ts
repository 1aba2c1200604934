import { linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { localKeep } from '../../../core/tools/storage';
import type { ChatSessionTopic } from '../chat-session.topic';

export interface UnsentMessage {
  readonly message: ChatMessage;
  /** The channel as it was before the message. */
  readonly channel: ChatChannel;
  /** Sorts messages that were written at the same time. */
  readonly place: number;
  /** Why the server has refused the message. The chat then offers its text again. */
  readonly refusal?: string;
}

/** Start of the user's storage keys. Each message has its own, because other tabs store theirs at the same time. */
const keysOf = (userId: string): string => `tovalo-unsent-message ${userId} `;
const keyOf = ({ message }: UnsentMessage): string => keysOf(message.senderUserId ?? '') + message.id;

function readEntry(key: string): UnsentMessage | undefined {
  try {
    return JSON.parse(localKeep.read(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}

function keptFor(userId: string): readonly UnsentMessage[] {
  if (!userId) return [];
  return localKeep
    .keys()
    .filter((key) => key.startsWith(keysOf(userId)))
    .map(readEntry)
    .filter((unsent) => unsent !== undefined)
    .sort((a, b) => Date.parse(a.message.createdAt) - Date.parse(b.message.createdAt) || a.place - b.place);
}

export type UnsentMessagesTopic = ReturnType<typeof unsentMessagesTopic>;

/**
 * Sent messages that the server has not confirmed yet, oldest first. They are stored on the device for each user, and
 * survive a restart of the app.
 */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const held = linkedSignal({ source: session.userId, computation: keptFor });
  let last = 0;

  const others = (unsent: UnsentMessage) => held().filter(({ message }) => message.id !== unsent.message.id);
  const isOwn = ({ message }: UnsentMessage) => message.senderUserId === session.userId();

  function put(unsent: UnsentMessage): void {
    localKeep.keep(keyOf(unsent), JSON.stringify(unsent));
    if (isOwn(unsent)) held.set([...others(unsent), unsent]);
  }

  return {
    all: held.asReadonly(),
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      held().flatMap(({ message, refusal }) =>
        message.channelId === channelId && refusal === undefined ? [message] : [],
      ),
    refusedIn: (channelId: string): readonly UnsentMessage[] =>
      held().filter(({ message, refusal }) => message.channelId === channelId && refusal !== undefined),
    add(message: ChatMessage, channel: ChatChannel): UnsentMessage {
      const unsent = { message, channel, place: ++last };
      put(unsent);
      return unsent;
    },
    refuse: (unsent: UnsentMessage, refusal: string): void => put({ ...unsent, refusal }),
    forget(unsent: UnsentMessage): void {
      localKeep.keep(keyOf(unsent), undefined);
      if (isOwn(unsent)) held.set(others(unsent));
    },
  };
}
