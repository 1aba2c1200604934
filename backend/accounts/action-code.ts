export type Action = 'resetPassword' | 'verifyEmail' | 'verifyAndChangeEmail' | 'recoverEmail';

export interface ActionCode {
  readonly action: Action;
  readonly uid: string;
  /** The address when the code was created: changing it invalidates the code. */
  readonly email: string;
  /** The address that the account gets. */
  readonly newEmail: string;
  readonly expiresAt: number;
}
