import type { DocumentReader } from '../documents/documents';
import { isFields, texts } from '../documents/values';
import { BackendError } from '../errors';
import { hasSupportSession, isLeagueAdmin, leagueClubId } from '../rules/roles';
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
  if (!isLeagueAdmin(reader, leagueId, requireCaller(call).uid)) throw refused();
  return requirePermission(call, reader, leagueClubId(reader, leagueId), permission);
}

/** Nothing goes on in a suspended club except for the platform's support. */
export function requireOpenClub(reader: DocumentReader, clubId: string, { uid }: Caller): void {
  const status = reader.get(`clubAccounts/${clubId}`)?.fields['status'];
  if (status === 'suspended' && !hasSupportSession(reader, clubId, uid)) {
    throw new BackendError('failed-precondition', 'Este clube está suspenso.');
  }
}
