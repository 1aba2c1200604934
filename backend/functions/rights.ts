import type { DocumentReader } from '../documents/documents';
import { BackendError } from '../errors';
import { hasSupportSession, isClubAdmin, isLeagueAdmin, leagueClubId } from '../rules/roles';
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

export function requireClubAdmin(call: Call, reader: DocumentReader, clubId: string): Caller {
  const caller = requireCaller(call);
  if (!isClubAdmin(reader, clubId, caller.uid)) throw refused();
  requireOpenClub(reader, clubId, caller);
  return caller;
}

export function requireLeagueAdmin(call: Call, reader: DocumentReader, leagueId: string): Caller {
  const caller = requireCaller(call);
  if (!isLeagueAdmin(reader, leagueId, caller.uid)) throw refused();
  requireOpenClub(reader, leagueClubId(reader, leagueId), caller);
  return caller;
}

/** A suspended club can be read, but nothing goes on in it except for the platform's support. */
export function requireOpenClub(reader: DocumentReader, clubId: string, { uid }: Caller): void {
  const status = reader.get(`clubAccounts/${clubId}`)?.fields['status'];
  if (status === 'suspended' && !hasSupportSession(reader, clubId, uid)) {
    throw new BackendError('failed-precondition', 'Este clube está suspenso.');
  }
}
