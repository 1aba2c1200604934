import { linkedSignal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { keptForUser } from '../../../core/tools/kept-for-user';
import type { ChatSessionTopic } from '../chat-session.topic';

export interface UnsentMessage {
  readonly message: ChatMessage;
  /** As its sender knew it. */
  readonly channel: ChatChannel;
  /** Why it can't go out: its words go back to where they were written. */
  readonly refusal?: string;
}

const kept = keptForUser<readonly UnsentMessage[]>('tovalo-unsent-messages', []);

export type UnsentMessagesTopic = ReturnType<typeof unsentMessagesTopic>;

/** What the user has sent and the backend has not confirmed, oldest first. */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const held = linkedSignal({ source: session.userId, computation: (userId) => kept.of(userId) });

  /** Another tab may have changed it since. */
  function change({ message }: UnsentMessage, next: readonly UnsentMessage[]): void {
    const userId = message.senderUserId;
    if (!userId) return;
    const others = kept.of(userId).filter((one) => one.message.id !== message.id);
    const all = [...others, ...next];
    kept.keep(userId, all.length > 0 ? all : undefined);
    if (session.userId() === userId) held.set(all);
  }

  return {
    all: held.asReadonly(),
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      held().flatMap(({ message, refusal }) =>
        message.channelId === channelId && refusal === undefined ? [message] : [],
      ),
    refusedIn: (channelId: string): readonly UnsentMessage[] =>
      held().filter(({ message, refusal }) => message.channelId === channelId && refusal !== undefined),
    put: (unsent: UnsentMessage): void => change(unsent, [unsent]),
    forget: (unsent: UnsentMessage): void => change(unsent, []),
  };
}
