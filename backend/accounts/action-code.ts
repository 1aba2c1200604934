export type Action = 'resetPassword' | 'verifyEmail' | 'verifyAndChangeEmail' | 'recoverEmail';

export interface ActionCode {
  readonly action: Action;
  readonly uid: string;
  /** The account's address when the code was made: once it has changed, the code is worth nothing. */
  readonly email: string;
  /** The address that the account gets. */
  readonly newEmail: string;
  readonly expiresAt: number;
}
