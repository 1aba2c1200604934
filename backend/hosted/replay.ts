import { Draft, type DocumentChange } from '../documents/documents';
import type { Fields } from '../documents/values';
import type { FunctionWorld, YouTubeChannel } from '../functions/function-world';
import type { RecordWorld, SentPush } from '../records/record-world';
import type { Known, Questions } from './known';

export type HostedWorld = FunctionWorld & RecordWorld;
export type Work<T> = (world: HostedWorld, draft: Draft) => T;

/** Where answers come from. */
export interface Sources {
  read(questions: Questions): Promise<void>;
  make(wish: string): Promise<string>;
}

export interface Outcome<T> {
  readonly answer: T;
  readonly changes: readonly DocumentChange[];
  /** Fields for documents that nobody has to read before. */
  readonly laidOver: ReadonlyMap<string, Fields>;
  /** What follows once all is stored, since nothing takes it back. */
  readonly pushes: readonly SentPush[];
  /** How often the work has run. */
  readonly rounds: number;
}

const mostRounds = 100;

/** Runs work that expects its documents at once on a database that answers later. Only the last run counts. */
export async function replay<T>(known: Known, sources: Sources, work: Work<T>, now = new Date()): Promise<Outcome<T>> {
  for (let rounds = 1; rounds <= mostRounds; rounds += 1) {
    const { answer, failure, ...rest } = runOnce(known, work, now);
    // What was answered, or thrown, on half of the knowledge means nothing.
    if (known.questions.size > 0) await sources.read(known.questions);
    else if (known.wishes.size > 0) for (const wish of known.wishes) known.fulfil(wish, await sources.make(wish));
    else if (failure !== undefined) throw failure;
    else return { answer: answer as T, ...rest, rounds };
  }
  throw new Error('The work asks for something new each time that it runs.');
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
      const uid = known.wish(`account ${JSON.stringify({ email, displayName })}`);
      return { uid, email, displayName, emailVerified: false, disabled: false, claims: {}, secret: '' };
    },
  },
  pushes,
  serve: (work) => work(draft),
  customToken: (uid) => known.wish(`token ${uid}`),
  readChannel(page, origin) {
    const told = known.wish(`channel ${JSON.stringify({ page, origin })}`);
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
