import { Accounts } from './accounts/accounts';
import { Documents, Draft } from './documents/documents';
import { Files } from './files/files';
import { keepRecords } from './records/records';
import { checkWrites } from './rules/rules';

/** Who asks: the claims of a verified token, or undefined for somebody who is not signed in. */
export interface Caller {
  readonly uid: string;
  readonly email: string;
  readonly emailVerified: boolean;
  readonly claims: Readonly<Record<string, unknown>>;
}

export interface SentMail {
  readonly to: string;
  readonly kind: string;
  readonly link: string;
  readonly sentAt: string;
}

export interface SentPush {
  readonly to: string;
  readonly kind: string;
  readonly sentAt: string;
  readonly payload: Readonly<Record<string, unknown>>;
}

/** Everything that one project id holds. */
export class World {
  readonly documents = new Documents();
  readonly accounts = new Accounts();
  readonly files = new Files();
  readonly mails: SentMail[] = [];
  readonly pushes: SentPush[] = [];

  constructor(readonly projectId: string) {}

  /** A write that a client asks for: judged by the rules as a whole, stored as a whole. */
  write<T>(caller: Caller | undefined, work: (draft: Draft) => T): T {
    const draft = new Draft(this.documents);
    const answer = work(draft);
    checkWrites(caller, draft);
    return this.store(draft, answer);
  }

  /** A write of the server itself, past the rules. */
  serve<T>(work: (draft: Draft) => T): T {
    const draft = new Draft(this.documents);
    return this.store(draft, work(draft));
  }

  private store<T>(draft: Draft, answer: T): T {
    keepRecords(draft, this);
    this.documents.apply(draft);
    return answer;
  }
}
