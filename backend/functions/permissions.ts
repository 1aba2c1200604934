import { disabledHere, disabledThere } from '../../src/app/core/rights/disabled-account.rules';
import type { DocumentReader } from '../documents/documents';
import { isFields, texts } from '../documents/values';
import { BackendError } from '../errors';
import { hasSupportSession, isDisabled, isLeagueAdmin, leagueClubId } from '../rules/roles';
import type { Caller } from '../accounts/account-world';
import type { Call } from './call';

export const refused = (message = 'Não tens permissão para esta operação.'): BackendError =>
  new BackendError('permission-denied', message);

export function requireCaller({ caller }: Call): Caller {
  if (!caller) throw new BackendError('unauthenticated', 'Inicia sessão para continuar.');
  return caller;
}

export function requirePlatformAdmin(call: Call): Caller {
  const caller = requireCaller(call);
  if (caller.claims['platformRole'] !== 'platform_super_admin') throw refused();
  return caller;
}

/** The owner decides what other admins may use, in the dashboard as past it: the same row serves the access rules. */
export function requirePermission(call: Call, reader: DocumentReader, clubId: string, permission: string): Caller {
  const caller = requireCaller(call);
  requireOpenClub(reader, clubId, caller);
  const may = reader.get(`rights/${caller.uid}`)?.fields['may'];
  const isAllowed = isFields(may) && texts(may[clubId]).includes(permission);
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

/** Nothing goes on in a suspended club, nor for those whom it has disabled, except for the platform's support. */
export function requireOpenClub(reader: DocumentReader, clubId: string, { uid }: Caller): void {
  const isSuspended = reader.get(`clubAccounts/${clubId}`)?.fields['status'] === 'suspended';
  const isOut = isDisabled(reader, clubId, uid);
  if (!(isSuspended || isOut) || hasSupportSession(reader, clubId, uid)) return;
  throw isSuspended ? new BackendError('failed-precondition', 'Este clube está suspenso.') : isDisabledHere();
}

/** Who is disabled can do nothing in the club, and gets nothing from others there. */
export const isDisabledHere = (): BackendError => new BackendError('failed-precondition', disabledHere);
export const isDisabledThere = (): BackendError => new BackendError('failed-precondition', disabledThere);
