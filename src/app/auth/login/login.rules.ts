import type { ParamMap, Params } from '@angular/router';

import { failureText } from '../../core/connection/failure-text';
import { codeOf, judgeFailure } from '../../core/connection/failure.rules';
import { reasonOf } from '../../core/connection/refusal';
import type { RefusalReason } from '../../core/connection/refusals.texts';
import type { AuthTexts } from '../auth.texts';

export interface LoginQuery {
  readonly inviteToken: string;
  readonly clubInviteId: string;
  readonly code: string;
  readonly returnUrl: string;
  readonly verified: boolean;
  /** Whether the session ended without a sign-out by the user. */
  readonly sessionEnded: boolean;
}

export const readLoginQuery = (query: ParamMap): LoginQuery => ({
  inviteToken: query.get('invite') ?? query.get('token') ?? '',
  clubInviteId: query.get('clubInviteId') ?? query.get('clubInvite') ?? '',
  code: (query.get('code') ?? '').toUpperCase(),
  returnUrl: getSafeReturnUrl(query.get('returnUrl')),
  verified: query.get('verificationSession') === 'refresh',
  sessionEnded: query.get('session') === 'ended',
});

/** Returns "" for all URLs except support links, to prevent open redirects. */
export function getSafeReturnUrl(returnUrl: string | null): string {
  const wanted = returnUrl?.trim() ?? '';
  return wanted.startsWith('/support/') ? wanted : '';
}

/** The query parameters to keep during the e-mail verification. */
export function continuationParams({ inviteToken, clubInviteId, returnUrl }: LoginQuery, code: string): Params {
  const params = { invite: inviteToken, clubInviteId, code: code.trim(), returnUrl };
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value !== ''));
}

const textOfCode: Readonly<Record<string, keyof AuthTexts>> = {
  'auth/email-already-in-use': 'accountExists',
  'auth/invalid-email': 'invalidEmail',
  'auth/weak-password': 'weakPassword',
  'auth/user-not-found': 'userNotFound',
  'auth/wrong-password': 'invalidCredentials',
  'auth/invalid-credential': 'invalidCredentials',
  'auth/too-many-requests': 'tooManyAttempts',
  'auth/user-disabled': 'disabledAccount',
};
/** Server functions send the account mails. Their errors have a reason instead of a code of Firebase Auth. */
const textOfReason: Partial<Readonly<Record<RefusalReason, keyof AuthTexts>>> = {
  email: 'invalidEmail',
  tooManyMails: 'tooManyAttempts',
};
const textOfKind: Partial<Readonly<Record<string, keyof AuthTexts>>> = {
  rights: 'permissionError',
  connection: 'networkError',
};

export function getAuthErrorMessage(failure: unknown, texts: AuthTexts, fallback: string): string {
  if (!(failure instanceof Error)) return fallback;
  const reason = reasonOf(failure);
  const { kind, sentence } = judgeFailure(failure);
  const known =
    textOfCode[codeOf(failure)] ?? (reason && textOfReason[reason]) ?? (sentence ? undefined : textOfKind[kind]);
  return (known && (texts[known] as string)) ?? failureText(failure, fallback);
}

export interface PostLoginState {
  readonly hasSelectedLeague: boolean;
  readonly hasAccessibleClub: boolean;
  readonly canStartClubOnboarding: boolean;
}

export function resolvePostLoginTarget(state: PostLoginState): string {
  if (state.hasSelectedLeague) return '/app/home';
  if (state.canStartClubOnboarding) return '/app/admin';
  return state.hasAccessibleClub ? '/app/home' : '/select-league?discover=1';
}
