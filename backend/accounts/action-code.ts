export type Action = 'resetPassword' | 'verifyEmail' | 'verifyAndChangeEmail' | 'recoverEmail';

export interface ActionCode {
  readonly action: Action;
  readonly uid: string;
  /** The account's address when the code was created. If the address changes, the code becomes invalid. */
  readonly email: string;
  readonly newEmail: string;
  readonly expiresAt: number;
}
