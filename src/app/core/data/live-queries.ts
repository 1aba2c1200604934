import { isConnectionLost } from '../connection/until-connected';
import type { Unsubscribe } from './document';

/** How long an unused listener stays open, so that a return to a page causes no new read. */
const closesAfter = 120_000;

interface Follower<Answer extends readonly unknown[]> {
  readonly found: (...answer: Answer) => void;
  readonly failed: (error: Error) => void;
}

interface LiveQuery<Answer extends readonly unknown[]> {
  readonly followers: Set<Follower<Answer>>;
  answer?: Answer;
  /** The error that followers get while the connection is lost. The listener stays open. */
  lost?: Error;
  stop?: Unsubscribe;
  closing?: ReturnType<typeof setTimeout>;
}

/** One shared listener for each query. It closes some time after its last follower has left. */
export class LiveQueries<Answer extends readonly unknown[]> {
  private readonly open = new Map<string, LiveQuery<Answer>>();
  private hasEnded = false;

  /** Adds a follower to a query. Calls `listen` only if the query has no open listener. */
  follow(key: string, follower: Follower<Answer>, listen: (follower: Follower<Answer>) => Unsubscribe): Unsubscribe {
    const known = this.open.get(key);
    const query = known ?? { followers: new Set() };
    clearTimeout(query.closing);
    query.followers.add(follower);
    if (!known) this.begin(key, query, listen);
    else if (known.answer) follower.found(...known.answer);
    else if (known.lost) follower.failed(known.lost);
    return () => {
      if (!query.followers.delete(follower) || query.followers.size > 0) return;
      if (this.hasEnded) return query.stop?.();
      query.closing = setTimeout(() => {
        query.stop?.();
        if (this.open.get(key) === query) this.open.delete(key);
      }, closesAfter);
    };
  }

  /**
   * Call this when the user has signed out, because the server then denies these listeners. Closes the unused ones now,
   * and the others as soon as their last follower leaves.
   */
  end(): void {
    this.hasEnded = true;
    for (const { followers, closing, stop } of this.open.values()) {
      if (followers.size > 0) continue;
      clearTimeout(closing);
      stop?.();
    }
  }

  private begin(key: string, query: LiveQuery<Answer>, listen: (follower: Follower<Answer>) => Unsubscribe): void {
    this.open.set(key, query);
    query.stop = listen({
      found: (...answer) => {
        query.answer = answer;
        query.lost = undefined;
        for (const { found } of [...query.followers]) found(...answer);
      },
      failed: (error) => {
        if (isConnectionLost(error)) query.lost = error;
        // Any other failure ends the listener: the next follower starts a new one.
        else if (this.open.get(key) === query) this.open.delete(key);
        for (const { failed } of [...query.followers]) failed(error);
      },
    });
  }
}
