import { Draft, type DocumentChange } from '../documents/documents';
import type { Fields } from '../documents/values';
import type { FunctionWorld, YouTubeChannel } from '../functions/function-world';
import type { RecordWorld, SentPush } from '../records/record-world';
import type { Known, Questions } from './known';

export type HostedWorld = FunctionWorld & RecordWorld;
export type Work<T> = (world: HostedWorld, draft: Draft) => T;

/** Loads the data that a run has missed. */
export interface Sources {
  read(questions: Questions): Promise<void>;
  make(call: string): Promise<string>;
}

export interface Outcome<T> {
  readonly answer: T;
  readonly changes: readonly DocumentChange[];
  /** Fields to set without reading their documents, by path. */
  readonly laidOver: ReadonlyMap<string, Fields>;
  /** Pushes to send after the commit, since they can't be undone. */
  readonly pushes: readonly SentPush[];
}

const mostRounds = 100;

/**
 * Runs synchronous work on an asynchronous database: it repeats the work until all reads are cached, and returns the
 * last result.
 */
export async function replay<T>(known: Known, sources: Sources, work: Work<T>, now = new Date()): Promise<Outcome<T>> {
  for (let rounds = 1; rounds <= mostRounds; rounds += 1) {
    const { answer, failure, ...rest } = runOnce(known, work, now);
    // Results and errors of a run with missing data are ignored.
    if (known.questions.size > 0) await sources.read(known.questions);
    else if (known.externalCalls.size > 0)
      for (const call of known.externalCalls) known.learnExternal(call, await sources.make(call));
    else if (failure !== undefined) throw failure;
    else return { answer: answer as T, ...rest };
  }
  throw new Error('The work asks for other data in each run.');
}

export function runOnce<T>(known: Known, work: Work<T>, now = new Date()) {
  known.begin();
  const draft = new Draft(known, now);
  const pushes: SentPush[] = [];
  try {
    const answer = work(worldOver(known, draft, pushes), draft);
    return { answer, changes: draft.changes(), laidOver: draft.laidOver, pushes };
  } catch (failure) {
    return { failure, changes: [], laidOver: draft.laidOver, pushes };
  }
}

const worldOver = (known: Known, draft: Draft, pushes: SentPush[]): HostedWorld => ({
  documents: draft,
  accounts: {
    get: (uid) => known.account(uid),
    findByEmail: (email) => known.account(`mailto:${email}`),
    create({ email, displayName = '' }) {
      const uid = known.callExternal(`account ${JSON.stringify({ email, displayName })}`);
      return { uid, email, displayName, emailVerified: false, disabled: false, claims: {}, secret: '' };
    },
  },
  pushes,
  serve: (work) => work(draft),
  customToken: (uid) => known.callExternal(`token ${uid}`),
  readChannel(page, origin) {
    const told = known.callExternal(`channel ${JSON.stringify({ page, origin })}`);
    return told ? (JSON.parse(told) as YouTubeChannel) : untold;
  },
});

const untold: YouTubeChannel = {
  channelId: '',
  uploadsPlaylistId: '',
  channelTitle: '',
  channelHandle: '',
  channelThumbnailUrl: '',
  videos: [],
};
