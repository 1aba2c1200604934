import { localKeep } from '../tools/storage';
import type { StoredDocument } from './document';

const answersKey = 'tovalo-remembered-answers';
const mostText = 1_000_000;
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

export const hasRememberedAnswers = (): boolean => localKeep.read(answersKey) !== undefined;

type Answer = readonly StoredDocument[];

/**
 * The last answers of the database, kept on the device for the next start. While the app opens they stand in for the
 * database, which takes seconds to get going: `open` begins that time, and `close` ends it.
 */
class RememberedAnswers {
  private owner = '';
  private answers = new Map<string, Answer>();
  private closing: (() => void) | undefined;
  private closed: Promise<void> = Promise.resolve();
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** From now on the answers are this user's. */
  keepFor(userId: string): void {
    if (userId === this.owner) return;
    this.forget();
    this.owner = userId;
  }

  /** Answers whether there is anything to open the app with. */
  open(userId: string): boolean {
    try {
      const kept = JSON.parse(localKeep.read(answersKey) ?? 'null');
      if (kept?.owner !== userId || !Array.isArray(kept.answers)) return false;
      this.answers = new Map(kept.answers);
    } catch {
      return false;
    }
    this.owner = userId;
    this.closed = new Promise((resolve) => (this.closing = resolve));
    return true;
  }

  /** Whether the app still opens with them. */
  isOpen(): boolean {
    return this.closing !== undefined;
  }

  close(): void {
    this.closing?.();
    this.closing = undefined;
  }

  /** The database is asked only once the app stands. */
  whenClosed(): Promise<void> {
    return this.closed;
  }

  /** `path` is that of the collection or document; `key` tells one question from another. */
  async answer(path: string, key: string, ask: () => Promise<Answer>): Promise<Answer> {
    // Without an owner nothing is remembered: tests and the sign-in pages pass through.
    if (!this.owner || !isRemembered(path)) return ask();
    const known = this.closing && this.answers.get(key);
    if (known) return known;
    // There is something new to ask: no reason to wait any longer.
    this.close();
    const found = await ask();
    this.remember(key, found);
    return found;
  }

  /** Nothing of a user who leaves stays on the device. */
  forget(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.owner = '';
    this.answers = new Map();
    this.close();
    localKeep.keep(answersKey, undefined);
  }

  private remember(key: string, found: Answer): void {
    this.answers.set(key, found);
    this.timer ??= setTimeout(() => this.keep(), pauseBeforeKeeping);
  }

  private keep(): void {
    this.timer = undefined;
    const texts = [...this.answers].map((entry) => JSON.stringify(plain(entry))).sort((a, b) => a.length - b.length);
    let length = 0;
    // What every page begins with is small: where there is too much, the largest answers are asked for anew.
    const kept = texts.filter((text) => (length += text.length) <= mostText);
    localKeep.keep(answersKey, `{"owner":${JSON.stringify(this.owner)},"answers":[${kept.join()}]}`);
  }
}

/** A club's settings are read once in a run: they have to be the present ones. */
const isRemembered = (path: string): boolean =>
  rememberedCollections.includes(path.split('/', 1)[0] ?? '') && !path.includes('/settings/');

/** One for the whole app: there is one device. */
export const rememberedAnswers = new RememberedAnswers();

/** The database's own times become texts, which the mappers read as well. */
function plain(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null) return value;
  if ('toDate' in value && typeof value.toDate === 'function') return (value.toDate() as Date).toISOString();
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, plain(field)]));
}
