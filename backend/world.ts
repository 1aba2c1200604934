import type { Caller, SentMail } from './accounts/account-world';
import { makeActionLink } from './accounts/action-codes';
import { Accounts } from './accounts/accounts';
import { customToken } from './accounts/tokens';
import { commitSize, largestCommit } from './documents/commit-size';
import { Documents, Draft, type DocumentChange, type StoredDocument } from './documents/documents';
import { requireIndexForSearch } from './documents/indexes';
import { LiveQueries } from './documents/live-queries';
import { BackendError, missingPermission, type BackendErrorCode } from './errors';
import { Files, type StoredFile } from './files/files';
import { checkUpload, noteUpload, uploads } from './files/unused-files';
import type { Callable, ReceivedCall } from './functions/call';
import { sampleChannel } from './functions/clubs/channel-videos';
import type { FunctionWorld, YouTubeChannel } from './functions/function-world';
import { writeLetter } from './mails/letter';
import { readLetterFacts } from './mails/letter-facts';
import { needsCode, newMails, noteSentMail, type WaitingMail } from './mails/waiting-mails';
import { newRemovals, removalIn, removeNamed, restOf } from './removals/removals';
import type { SentPush } from './records/record-world';
import { peopleNear, stepsFor } from './records/rights';
import { isSource, keepRecords } from './records/records';
import { checkWrites } from './rules/rules';

/**
 * The default delay of triggers, in milliseconds. In the hosted project, triggers always run late. Here, the delay is
 * zero unless a test sets it.
 */
const usualDelay = Number(process.env['TOVALO_ROWS_LATE'] ?? 0);

export const appProjectId = 'tovalo-local';

/** The maximum size of a document. The hosted service rejects larger ones. */
const mostBytes = 1_000_000;

function requireRoom({ path, fields }: StoredDocument): void {
  if (JSON.stringify(fields).length <= mostBytes) return;
  throw new BackendError('invalid-argument', `${path} is larger than a document may be.`);
}

/** Counts the operations since the last reset that the hosted service would bill. */
export class Usage {
  read = 0;
  written = 0;
  deleted = 0;
  /** Documents that access rules have read. */
  rules = 0;
  functionCalls = 0;
}

/**
 * Counts what functions and triggers would read in the hosted project. The local backend can't count this itself,
 * because it has everything in memory.
 */
export interface Meter {
  call(callable: Callable, call: ReceivedCall): Promise<void>;
  follow(changes: readonly DocumentChange[]): Promise<void>;
}

/** The whole state of one project: documents, accounts, files and sent messages. */
export class World implements FunctionWorld {
  readonly documents = new Documents();
  readonly liveQueries = new LiveQueries(this.documents);
  accounts = new Accounts();
  files = new Files();
  mails: SentMail[] = [];
  pushes: SentPush[] = [];
  usage = new Usage();
  meter: Meter | undefined;
  /** Runs after each request, before its response is sent. */
  beforeAnswer: () => void = () => undefined;
  /** Sends a mail. The server does it after its response, like the hosted project: the time would reveal an account. */
  whenAnswered: (work: () => void) => void = (work) => work();
  /** Delay of triggers after a write of the app, in milliseconds. */
  rowsLate = usualDelay;
  /** The number of resets. Delayed triggers only run if there was no reset since their write. */
  private resets = 0;
  /** Whether a seed writes its records. Such commits can have any size. */
  isBeingLaid = false;
  /** The name of a collection in which tests of the database itself may store anything. */
  playground = '';
  /** The errors that a test has set for the next attempts of a call, by the name of the call. */
  private failures = new Map<string, BackendErrorCode[]>();

  constructor(readonly projectId: string) {
    this.documents.beforeSearch = requireIndexForSearch;
  }

  reset(): void {
    const draft = new Draft(this.documents);
    for (const path of this.documents.paths()) draft.remove(path);
    this.documents.apply(draft);
    this.accounts = new Accounts();
    this.files = new Files();
    this.mails = [];
    this.pushes = [];
    this.usage = new Usage();
    this.failures = new Map();
    this.playground = '';
    this.rowsLate = usualDelay;
    this.resets += 1;
  }

  /** Makes the next calls fail. With zero `times`, they succeed again. */
  failNext(call: string, code: BackendErrorCode, times: number): void {
    if (times === 0) this.failures.delete(call);
    this.failures.set(call, [...(this.failures.get(call) ?? []), ...Array<BackendErrorCode>(times).fill(code)]);
  }

  /**
   * Throws the next error set by `failNext` for a call: a function's name, "commit", "upload", "listen", or "listen" with
   * the path of a collection.
   */
  attempt(call: string): void {
    const code = this.failures.get(call)?.shift();
    if (code === 'permission-denied') throw missingPermission();
    if (code) throw new BackendError(code, code);
  }

  /** An atomic write by a client, checked by the access rules. */
  write<T>(caller: Caller | undefined, work: (draft: Draft) => T): T {
    const draft = new Draft(this.documents);
    const answer = work(draft);
    this.judge(caller, draft, this.usage);
    const causes = draft.changes().filter(isSource);
    const areLate = this.rowsLate > 0;
    const stored = this.store(draft, answer, areLate ? [] : causes);
    if (areLate) this.followLate(causes);
    void this.meter?.follow(causes);
    return stored;
  }

  judge(caller: Caller | undefined, draft: Draft, bill?: Usage): void {
    const isPlay = draft.asked().every(({ path }) => this.playground && path.startsWith(`${this.playground}/`));
    if (!isPlay) checkWrites(caller, draft, bill);
  }

  /** A write of the server, without access rules. */
  serve<T>(work: (draft: Draft) => T): T {
    const draft = new Draft(this.documents);
    return this.store(draft, work(draft));
  }

  /** Stores a file, and deletes earlier ones that no record uses. */
  storeFile(file: StoredFile): void {
    this.files.put(file);
    const { path, bytes, metadata } = file;
    this.serve((draft) => noteUpload(draft, { path, size: bytes.length, metadata }));
    for (const noted of [...this.documents.list(uploads)]) this.serve((draft) => checkUpload(draft, noted.path));
  }

  customToken(uid: string): string {
    return customToken(this, uid);
  }

  readChannel(page: string, origin: string): YouTubeChannel {
    return sampleChannel(page, origin);
  }

  private followLate(causes: readonly DocumentChange[]): void {
    const { resets } = this;
    setTimeout(() => {
      if (resets === this.resets) this.follow(causes);
    }, this.rowsLate);
  }

  /** Updates the derived rows as triggers do: for one change at a time, based on the current state of the documents. */
  private follow(causes: readonly DocumentChange[]): void {
    for (const { path, before } of causes) {
      this.store(new Draft(this.documents), undefined, [{ path, before, after: this.documents.get(path) }]);
    }
  }

  private store<T>(draft: Draft, answer: T, causes = draft.changes()): T {
    if (causes.length > 0) keepRecords(draft, this, causes);
    draft.writeLaidOver();
    for (const { after } of draft.changes()) if (after) requireRoom(after);
    if (!this.isBeingLaid && commitSize(draft.changes()) > largestCommit) {
      throw new BackendError('invalid-argument', 'Transaction too big. Decrease transaction size.');
    }
    const changes = this.documents.apply(draft);
    for (const { after } of changes) this.usage[after ? 'written' : 'deleted'] += 1;
    for (const removal of newRemovals(changes)) this.clear(removal);
    for (const mail of newMails(changes)) this.whenAnswered(() => this.send(mail));
    return answer;
  }

  private clear({ path, after }: DocumentChange): void {
    const rest = this.documents.list(restOf(path));
    const removal = removalIn(after!, rest);
    const { near, folders } = removal;
    if (near) {
      const rows = new Draft(this.documents);
      const people = new Set(peopleNear(rows, near));
      for (const step of stepsFor(near)) step(rows, people);
      this.usage.written += this.documents.apply(rows).length;
    }
    const draft = new Draft(this.documents);
    for (const part of rest) draft.remove(part.path);
    removeNamed(draft, removal);
    draft.remove(path);
    this.usage.deleted += this.documents.apply(draft).length;
    for (const folder of folders) this.files.removeFolder(folder);
  }

  private send({ path, after }: DocumentChange): void {
    const mail = after?.fields as unknown as WaitingMail;
    const { to, kind } = mail;
    const account = this.accounts.findByEmail(to);
    const link = needsCode(kind)
      ? account && makeActionLink(this, account, kind, new URL(mail.link).origin)
      : mail.link;
    if (link) {
      const letter = writeLetter({ ...readLetterFacts(this.documents, this.accounts, mail), link });
      this.mails.push({ to, kind, link, sentAt: new Date().toISOString(), letter });
    }
    this.serve((draft) => noteSentMail(draft, path));
  }
}
