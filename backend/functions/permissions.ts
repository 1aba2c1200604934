import type { RefusalReason } from '../../src/app/core/connection/refusals.texts';
import type { DocumentReader } from '../documents/documents';
import { emailKey } from '../../src/app/core/names/text-keys';
import { refuse, type BackendError } from '../errors';
import { hasSupportSession, isDisabled, isLeagueAdmin, leagueClubId, permissionsOf } from '../rules/roles';
import type { Caller } from '../accounts/account-world';
import type { Call } from './call';

export const refused = (reason: RefusalReason = 'noRight'): BackendError => refuse('permission-denied', reason);

export function requireCaller({ caller }: Call): Caller {
  if (!caller) throw refuse('unauthenticated', 'signedOut');
  // Cards and invites are found by the address in lower case. Some sign-in services keep its capital letters.
  return { ...caller, email: emailKey(caller.email) };
}

export function requirePlatformAdmin(call: Call): Caller {
  const caller = requireCaller(call);
  if (caller.claims['platformRole'] !== 'platform_super_admin') throw refused();
  return caller;
}

/**
 * Throws if the caller lacks a permission that the owner gives to other admins. Access rules read the same `rights`
 * row.
 */
export function requirePermission(call: Call, reader: DocumentReader, clubId: string, permission: string): Caller {
  const caller = requireCaller(call);
  requireOpenClub(reader, clubId, caller);
  const isAllowed = permissionsOf(reader, caller.uid, clubId).includes(permission);
  if (!isAllowed && !hasSupportSession(reader, clubId, caller.uid)) throw refused();
  return caller;
}

export function requireLeagueAdmin(
  call: Call,
  reader: DocumentReader,
  leagueId: string,
  permission = 'overview',
): Caller {
  const caller = requireCaller(call);
  const clubId = leagueClubId(reader, leagueId);
  requireOpenClub(reader, clubId, caller);
  if (!isLeagueAdmin(reader, leagueId, caller.uid)) throw refused();
  return requirePermission(call, reader, clubId, permission);
}

/** Rejects calls in a suspended club or from a disabled account, except for the platform's support. */
export function requireOpenClub(reader: DocumentReader, clubId: string, { uid }: Caller): void {
  const isSuspended = reader.get(`clubAccounts/${clubId}`)?.fields['status'] === 'suspended';
  const isOut = isDisabled(reader, clubId, uid);
  if (!(isSuspended || isOut) || hasSupportSession(reader, clubId, uid)) return;
  throw isSuspended ? refuse('failed-precondition', 'clubSuspended') : callerDisabled();
}

/** The error for a caller whose own account is disabled in the club. */
export const callerDisabled = (): BackendError => refuse('failed-precondition', 'disabledHere');
/** The error for a call about another player, whose account is disabled in the club. */
export const playerDisabled = (): BackendError => refuse('failed-precondition', 'disabledThere');
