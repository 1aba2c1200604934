import type { ParamMap, Params } from '@angular/router';

import { failureText } from '../../core/connection/failure-text';
import type { AuthTexts } from '../auth.texts';

/** What brought the person here, read once. */
export interface LoginQuery {
  readonly inviteToken: string;
  readonly clubInviteId: string;
  readonly code: string;
  readonly returnUrl: string;
  readonly verified: boolean;
  /** The person was here without wanting to be: their session has ended. */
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

/** Only a support link may take over the road after a sign-in. */
export function getSafeReturnUrl(returnUrl: string | null): string {
  const wanted = returnUrl?.trim() ?? '';
  return wanted.startsWith('/support/') ? wanted : '';
}

/** Carries the page's context through the e-mail verification and back. */
export function continuationParams({ inviteToken, clubInviteId, returnUrl }: LoginQuery, code: string): Params {
  const params = { invite: inviteToken, clubInviteId, code: code.trim(), returnUrl };
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value !== ''));
}

const errorCodes: readonly (readonly [code: string, text: keyof AuthTexts])[] = [
  ['auth/email-already-in-use', 'accountExists'],
  ['auth/invalid-email', 'invalidEmail'],
  ['auth/weak-password', 'weakPassword'],
  ['auth/user-not-found', 'userNotFound'],
  ['auth/wrong-password', 'invalidCredentials'],
  ['auth/invalid-credential', 'invalidCredentials'],
  ['auth/too-many-requests', 'tooManyAttempts'],
  ['auth/user-disabled', 'disabledAccount'],
];
const errorPhrases: readonly (readonly [phrase: string, text: keyof AuthTexts])[] = [
  ['missing or insufficient permissions', 'permissionError'],
  ['permission-denied', 'permissionError'],
  ['insufficient permissions', 'permissionError'],
  ['network', 'networkError'],
  ['unavailable', 'networkError'],
  ['failed to get document', 'networkError'],
];

export function getAuthErrorMessage(failure: unknown, texts: AuthTexts, fallback: string): string {
  if (!(failure instanceof Error)) return fallback;
  const { message } = failure;
  const known =
    errorCodes.find(([code]) => message.includes(code)) ??
    errorPhrases.find(([phrase]) => message.toLowerCase().includes(phrase));
  return (known && (texts[known[1]] as string)) ?? failureText(failure, fallback);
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
