import { userKeep } from '../tools/user-keep';
import type { StoredDocument } from './document';
import { plain } from './stored-values';

type Answer = readonly StoredDocument[];

const keptAs = 'answers';
const mostText = 1_500_000;
const pauseBeforeSaving = 1000;

/** The collections whose data is cached: those of the league pages. */
const keptCollections = new Set([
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
]);

/** Whether the answer to this query, or the document at this path, may be kept on the device. */
const isKept = (key: string): boolean => {
  const collection = /^(?:\{"collection":")?([^/"]+)/.exec(key)?.[1] ?? '';
  // Don't cache the settings and members of a club: they are for admins, and contain email addresses.
  return keptCollections.has(collection) && !/clubAccounts\/[^/"]+\//.test(key);
};

export const hasLastAnswers = (): boolean => userKeep.readText(keptAs) !== undefined;

/** The last answer to each query, kept on the device to render the first page before Firestore has connected. */
class LastAnswers {
  private owner = '';
  /** Answers of the previous run, as JSON until they are needed. */
  private previous: ReadonlyMap<string, string> = new Map();
  private readonly current = new Map<string, Answer>();
  private painted: Promise<void> = Promise.resolve();
  private endPainting: (() => void) | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    addEventListener('pagehide', () => this.timer && this.save());
  }

  /** Caches answers for this user from now on, and deletes those of another user. */
  keepFor(userId: string): void {
    if (userId === this.owner || this.load(userId)) return;
    this.forget();
    this.owner = userId;
  }

  /**
   * Lets the first page render from cached answers: database calls wait until `close`. Returns false if there are none
   * for this user.
   */
  open(userId: string): boolean {
    if (!this.load(userId)) return false;
    this.painted = new Promise((resolve) => (this.endPainting = resolve));
    return true;
  }

  isOpen = (): boolean => this.endPainting !== undefined;
  whenPainted = (): Promise<void> => this.painted;

  close(): void {
    this.endPainting?.();
    this.endPainting = undefined;
  }

  /** The answer of the previous run, until this run has one. */
  of(key: string): Answer | undefined {
    const text = this.current.has(key) ? undefined : this.previous.get(key);
    return text === undefined ? undefined : (JSON.parse(text) as Answer);
  }

  /** Returns the cached answer while the first page renders. Without one, or later, asks the database. */
  async orElse(key: string, ask: () => Promise<Answer>): Promise<Answer> {
    const last = this.isOpen() ? this.of(key) : undefined;
    if (last) return last;
    if (isKept(key)) this.close();
    const { owner } = this;
    const answer = await ask();
    if (owner === this.owner) this.keep(key, answer);
    return answer;
  }

  keep(key: string, answer: Answer): void {
    if (!this.owner || !isKept(key)) return;
    this.current.set(key, answer);
    this.timer ??= setTimeout(() => this.save(), pauseBeforeSaving);
  }

  forget(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.owner = '';
    this.previous = new Map();
    this.current.clear();
    this.close();
    userKeep.forget();
  }

  /** Deletes the cached answers, and caches new ones for the same user. */
  forgetData(): void {
    const { owner } = this;
    this.forget();
    this.owner = owner;
  }

  private load(userId: string): boolean {
    const [owner, ...lines] = userKeep.readText(keptAs)?.split('\n') ?? [];
    if (owner !== userId || lines.length === 0) return false;
    this.owner = userId;
    this.current.clear();
    const previous = new Map<string, string>();
    for (let line = 0; line < lines.length; line += 2) previous.set(lines[line]!, lines[line + 1]!);
    this.previous = previous;
    return true;
  }

  private save(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const current = [...this.current].map(([key, answer]) => [key, JSON.stringify(plain(answer))] as const);
    const texts = [...new Map([...this.previous, ...current])].map(([key, text]) => `${key}\n${text}`);
    let length = 0;
    // Drop the largest answers first: the first pages need the small ones.
    const kept = texts.sort((a, b) => a.length - b.length).filter((text) => (length += text.length) <= mostText);
    userKeep.keepText(keptAs, [this.owner, ...kept].join('\n'));
  }
}

export const lastAnswers = new LastAnswers();
