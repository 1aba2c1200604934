export type Action = 'resetPassword' | 'verifyEmail' | 'verifyAndChangeEmail' | 'recoverEmail';

export interface ActionCode {
  readonly action: Action;
  readonly uid: string;
  /** The address when the code was created: changing it invalidates the code. */
  readonly email: string;
  readonly newEmail: string;
  readonly expiresAt: number;
}
