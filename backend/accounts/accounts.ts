export interface Account {
  readonly uid: string;
  email: string;
  emailVerified: boolean;
  displayName: string;
  password: string;
  disabled: boolean;
  claims: Record<string, unknown>;
  readonly createdAt: Date;
}

export class Accounts {
  private readonly byUid = new Map<string, Account>();

  get(uid: string): Account | undefined {
    return this.byUid.get(uid);
  }

  findByEmail(email: string): Account | undefined {
    const wanted = email.trim().toLowerCase();
    return [...this.byUid.values()].find((account) => account.email === wanted);
  }

  add(account: Account): void {
    this.byUid.set(account.uid, account);
  }
}
