import { judgeFailure } from '../connection/failure.rules';
import { isConnectionLost } from '../connection/retries';
import type { Unsubscribe } from './document';

/** How long an unused listener stays open, so that a return to a page causes no new read. */
const closesAfter = 120_000;

interface Follower<Answer extends readonly unknown[]> {
  readonly found: (...answer: Answer) => void;
  readonly failed: (error: Error) => void;
}

interface LiveQuery<Answer extends readonly unknown[]> {
  readonly followers: Set<Follower<Answer>>;
  readonly listen: Listen<Answer>;
  answer?: Answer;
  /** The last error. The listener stays open while the connection is lost; any other error has ended it. */
  failure?: Error;
  stop?: Unsubscribe;
  closing?: ReturnType<typeof setTimeout>;
}

type Listen<Answer extends readonly unknown[]> = (follower: Follower<Answer>) => Unsubscribe;

/** One shared listener for each query. It closes some time after its last follower has left. */
export class LiveQueries<Answer extends readonly unknown[]> {
  private readonly open = new Map<string, LiveQuery<Answer>>();
  private hasEnded = false;

  /** Adds a follower to a query. Calls `listen` only if the query has no open listener. */
  follow(key: string, follower: Follower<Answer>, listen: Listen<Answer>): Unsubscribe {
    const known = this.open.get(key);
    const query = known ?? { followers: new Set(), listen };
    clearTimeout(query.closing);
    query.followers.add(follower);
    this.open.set(key, query);
    if (!known || hasListenerEnded(query)) this.start(query);
    else if (query.answer) follower.found(...query.answer);
    else if (query.failure) follower.failed(query.failure);
    return () => {
      if (!query.followers.delete(follower) || query.followers.size > 0) return;
      if (this.hasEnded) return query.stop?.();
      query.closing = setTimeout(() => {
        query.stop?.();
        if (this.open.get(key) === query) this.open.delete(key);
      }, closesAfter);
    };
  }

  /** Restarts the queries that the server has refused. Their followers get the answer if they are allowed now. */
  restartRefused(): void {
    for (const query of [...this.open.values()]) {
      if (query.followers.size > 0 && query.failure && judgeFailure(query.failure).kind === 'rights') this.start(query);
    }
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

  private start(query: LiveQuery<Answer>): void {
    query.failure = undefined;
    query.stop = query.listen({
      found: (...answer) => {
        query.answer = answer;
        query.failure = undefined;
        for (const { found } of [...query.followers]) found(...answer);
      },
      failed: (error) => {
        query.failure = error;
        if (hasListenerEnded(query)) query.answer = undefined;
        for (const { failed } of [...query.followers]) failed(error);
      },
    });
  }
}

const hasListenerEnded = ({ failure }: { readonly failure?: Error }): boolean =>
  failure !== undefined && !isConnectionLost(failure);
