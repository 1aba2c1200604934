import { isConnectionLost } from '../connection/until-connected';
import { userKeep } from '../tools/user-keep';
import type { DocumentQuery, DocumentWrite, StoredDocument, Unsubscribe } from './document';
import { withWrite } from './laid-writes.rules';
import { plain } from './stored-values';

const keptAs = 'answers';
const mostText = 1_500_000;
const pauseBeforeKeeping = 1000;

/** What a league's pages are made of. Everything else is asked for anew, or followed live. */
const rememberedCollections = [
  'userClubAccess',
  'clubAccounts',
  'clubPlayerLeagueMemberships',
  'leagueMembers',
  'leagueMemberAccess',
  'leagues',
  'seasons',
  'seasonTransitions',
  'divisions',
  'divisionMembers',
  'rounds',
  'matches',
  'penalties',
];
/** The server alone writes these, and marks each change in the same moment: as long as the mark stands, so do they. */
const servedCollections = [
  'trainingCoaches',
  'trainingGroups',
  'clubYouTubeChannels',
  'clubYouTubeVideos',
  'friendlyMatches',
];
export const isServed = (path: string): boolean => servedCollections.includes(path.split('/', 1)[0] ?? '');

/** Marked for whoever looks on: people's addresses stay off the device. */
const unkeptCollections = ['clubPlayers', 'clubInvites'];

export const hasRememberedAnswers = (): boolean => userKeep.readText(keptAs) !== undefined;

type Answer = readonly StoredDocument[];

interface Remembered {
  readonly found: Answer;
  /** Of the last change before it was asked; none where nobody could tell. */
  readonly mark?: string;
  /** From an earlier run of the app. */
  readonly isOld?: boolean;
  /** The SDK has no copy of it. */
  readonly isOnlyHere?: boolean;
}

/**
 * The SDK writes each document down on the device before it gives it: on a slow phone half of the first start went into
 * that. What is remembered here anyway is first asked for without it, and from the next time on with it, as it then has
 * to fetch only what is new.
 */
interface WithoutCopy {
  readonly first: () => Promise<Answer>;
  /** Fails when the server doesn't answer. */
  readonly next: () => Promise<Answer>;
}

export interface Question {
  /** Of the collection or document. */
  readonly path: string;
  /** Tells one question from another. */
  readonly key: string;
  /** Whether the server marks when its answer changes. */
  readonly isMarked: boolean;
  /** Waits until it is known, if `isWorthWaiting`. */
  readonly lastChange: (isWorthWaiting: boolean) => Promise<string | undefined>;
  /** Calls `changed` once there has been another one. */
  readonly after: (lastChange: string, changed: () => void) => Unsubscribe;
}

/**
 * The last answers of the database, kept on the device for the next start. While the app opens they stand in for the
 * database, which takes seconds to get going: `open` begins that time, and `close` ends it.
 */
class RememberedAnswers {
  private owner = '';
  /** Those of an earlier run stay texts until somebody asks: a large league has half a million letters of them. */
  private answers = new Map<string, Remembered | string>();
  /** Questions whose answers have no room here: their copies are the SDK's. */
  private large: ReadonlySet<string> = new Set();
  private doubts = 0;
  private closing: (() => void) | undefined;
  private closed: Promise<void> = Promise.resolve();
  private confirming: (() => void) | undefined;
  private confirmed: Promise<void> = Promise.resolve();
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** What was answered without asking the database, until it is asked. */
  private readonly believed = new Map<string, Unsubscribe>();
  private readonly doubters = new Set<(places: readonly string[]) => void>();

  constructor() {
    // The last second's answers may stand nowhere else on the device.
    addEventListener('pagehide', () => this.timer && this.keep());
  }

  /** From now on the answers are this user's. */
  keepFor(userId: string): void {
    if (userId === this.owner || this.recall(userId)) return;
    this.begin();
    this.owner = userId;
  }

  isKept(): boolean {
    return this.owner !== '';
  }

  /** Answers whether there is anything to open the app with. */
  open(userId: string): boolean {
    if (!this.recall(userId)) return false;
    this.closed = new Promise((resolve) => (this.closing = resolve));
    this.confirmed = new Promise((resolve) => (this.confirming = resolve));
    return true;
  }

  has(key: string): boolean {
    return this.answers.has(key);
  }

  isOpen(): boolean {
    return this.closing !== undefined;
  }

  private recall(userId: string): boolean {
    const [head = '', ...lines] = userKeep.readText(keptAs)?.split('\n') ?? [];
    try {
      const { owner, large } = JSON.parse(head);
      if (owner !== userId || lines.length === 0) return false;
      this.answers = new Map();
      for (let at = 0; at < lines.length; at += 2) this.answers.set(JSON.parse(lines[at]!), lines[at + 1]!);
      this.large = new Set(large);
    } catch {
      return false;
    }
    this.owner = userId;
    return true;
  }

  private known(key: string): Remembered | undefined {
    const known = this.answers.get(key);
    if (typeof known !== 'string') return known;
    const [found, mark, isOnlyHere] = JSON.parse(known) as [Answer, (string | null)?, true?];
    const remembered = { found, mark: mark ?? undefined, isOnlyHere, isOld: true };
    this.answers.set(key, remembered);
    return remembered;
  }

  close(): void {
    this.closing?.();
    this.closing = undefined;
  }

  /** The start is over: whoever asks for their things again and again has done so. */
  confirm(): void {
    this.close();
    this.confirming?.();
    this.confirming = undefined;
  }

  /** Whoever was answered while the app opened, and has not asked since, asks again from then on. */
  whenConfirmed(): Promise<void> {
    return this.confirmed;
  }

  /** The database is asked only once the app stands. */
  whenClosed(): Promise<void> {
    return this.closed;
  }

  /**
   * Calls `tell` when something that was answered by its mark no longer holds, with the ids by which it was asked for: marks
   * come a moment after the change.
   */
  whenOutdated(tell: (places: readonly string[]) => void): Unsubscribe {
    this.doubters.add(tell);
    return () => this.doubters.delete(tell);
  }

  /**
   * What the device remembers from an earlier run still holds if nothing has changed since. Whoever asks again wants to
   * know for sure: marks come a moment after the app's own writes.
   */
  async answer(
    { path, key, isMarked, lastChange, after }: Question,
    ask: () => Promise<Answer>,
    withoutCopy?: WithoutCopy,
  ): Promise<Answer> {
    // Without an owner nothing is remembered: tests and the sign-in pages pass through.
    const opensPages = isRemembered(path);
    if (!this.owner || !(opensPages || isMarked) || unkeptCollections.includes(path)) return ask();
    // Whoever comes next has others: what arrives after its user has left isn't kept.
    const { answers } = this;
    const known = this.known(key);
    if (this.closing && known && opensPages) return known.found;
    // There is something new to ask: no reason to wait any longer.
    if (opensPages) this.close();
    const mayHold = known && (isServed(path) || known.isOld);
    const mark = await lastChange(mayHold === true);
    this.believed.get(key)?.();
    this.believed.delete(key);
    if (mayHold && mark !== undefined && mark === known.mark) {
      const tell = () => this.doubters.forEach((doubter) => doubter(placesOf(key)));
      if (opensPages) this.believed.set(key, after(mark, tell));
      answers.set(key, { found: known.found, mark, isOnlyHere: known.isOnlyHere });
      return known.found;
    }
    const { doubts } = this;
    const answer = await (opensPages && withoutCopy && !this.large.has(key)
      ? this.askWithoutCopy(known, withoutCopy, ask)
      : fresh(ask));
    if (answers === this.answers) this.remember(key, { ...answer, mark: doubts === this.doubts ? mark : undefined });
    return answer.found;
  }

  private async askWithoutCopy(
    known: Remembered | undefined,
    { first, next }: WithoutCopy,
    ask: () => Promise<Answer>,
  ): Promise<Remembered> {
    if (known && !known.isOnlyHere) return fresh(ask);
    try {
      return known ? await fresh(next) : { found: await first(), isOnlyHere: true };
    } catch (error) {
      if (!isConnectionLost(error)) throw error;
      if (!known) return fresh(ask);
      this.doubt();
      return { found: known.found, isOnlyHere: true };
    }
  }

  /** The database has answered from what it had on the device: nobody knows how old that is. */
  doubt(): void {
    this.doubts += 1;
  }

  /** This device has changed something there, and its mark may take a moment. */
  outdate(paths: readonly string[]): void {
    const collections = [...new Set(paths.map((path) => path.split('/', 1)[0]!))];
    let isNews = false;
    for (const key of this.answers.keys()) {
      const known = collections.some((collection) => isOf(collection, key)) ? this.known(key) : undefined;
      if (known?.mark === undefined) continue;
      this.answers.set(key, { found: known.found, isOnlyHere: known.isOnlyHere });
      isNews = true;
    }
    if (isNews) this.keep();
  }

  /** What this device has stored itself: the next start must not show it as it was before. */
  change(writes: readonly DocumentWrite[]): void {
    for (const write of writes) {
      const collection = write.path.slice(0, write.path.lastIndexOf('/'));
      const id = write.path.slice(collection.length + 1);
      const answers = [...this.answers.keys()].flatMap((key) => {
        const known = isOf(collection, key) ? this.known(key) : undefined;
        return known ? [{ key, known }] : [];
      });
      const stored = answers.flatMap(({ known }) => known.found).find((document) => document.id === id);
      for (const { key, known } of answers) {
        const { where, orderBy, limit } = queryOf(key);
        const isWhole = !orderBy && limit === undefined;
        this.remember(key, { ...known, found: withWrite(known.found, write, where, isWhole ? stored : undefined) });
      }
    }
  }

  /** Nothing that was read for a user who leaves, or for a club that has closed to them, stays on the device. */
  forget(): void {
    this.begin();
    userKeep.forget();
  }

  private begin(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.owner = '';
    this.answers = new Map();
    for (const stop of this.believed.values()) stop();
    this.believed.clear();
    this.large = new Set();
    this.confirm();
    userKeep.keepText(keptAs, undefined);
  }

  private remember(key: string, answer: Remembered): void {
    this.answers.set(key, answer);
    this.timer ??= setTimeout(() => this.keep(), pauseBeforeKeeping);
  }

  private keep(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const texts = [...this.answers]
      .map(([key, known]) => ({ key, text: `${JSON.stringify(key)}\n${textOf(known)}` }))
      .sort((a, b) => a.text.length - b.text.length);
    let length = 0;
    // What every page begins with is small: where there is too much, the largest answers are asked for anew.
    const kept = texts.filter(({ text }) => (length += text.length) <= mostText);
    const head = JSON.stringify({ owner: this.owner, large: texts.slice(kept.length).map(({ key }) => key) });
    userKeep.keepText(keptAs, [head, ...kept.map(({ text }) => text)].join('\n'));
  }
}

const textOf = (known: Remembered | string): string =>
  typeof known === 'string' ? known : JSON.stringify([plain(known.found), known.mark ?? null, known.isOnlyHere]);

const fresh = async (ask: () => Promise<Answer>): Promise<Remembered> => ({ found: await ask() });

/** A club's settings are read once in a run: they have to be the present ones. */
const isRemembered = (path: string): boolean =>
  rememberedCollections.includes(path.split('/', 1)[0] ?? '') && !path.includes('/settings/');

/** Keys are paths of documents, or queries as JSON. */
const isOf = (collection: string, key: string): boolean =>
  key.startsWith(`${collection}/`) || key.startsWith(`{"collection":"${collection}"`);

const queryOf = (key: string): Partial<DocumentQuery> =>
  key.startsWith('{') ? (JSON.parse(key) as DocumentQuery) : {};

const placesOf = (key: string): readonly string[] => {
  const { where } = queryOf(key);
  return where ? where.flatMap(([, , value]) => [value].flat().map(String)) : [key.slice(key.lastIndexOf('/') + 1)];
};

/** One for the whole app: there is one device. */
export const rememberedAnswers = new RememberedAnswers();
