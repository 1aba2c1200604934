import type { AppLanguage } from '../../core/language/app-language';
import type { Translate } from '../../core/language/app-language.service';
import { dateFormat } from '../../core/language/date-format';
import { slugOf } from '../../core/names/text-keys';
import type { PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { appWebHost } from '../../../config/hosts.config';

const longestSlug = 64;

/** Suggests an identifier for a club's name. */
export const slugify = (text: string): string => slugOf(text).slice(0, longestSlug);

export interface ClubDraft {
  readonly name: string;
  readonly slug: string;
  readonly ownerName: string;
  readonly ownerEmail: string;
}

export const isCompleteClub = ({ name, slug, ownerName, ownerEmail }: ClubDraft): boolean =>
  [name, slug, ownerName].every((text) => text.trim().length >= 2) &&
  /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(ownerEmail.trim());

/** Only an empty, suspended club can be deleted, after typing its identifier. */
export const mayDelete = (club: PlatformClubSummary, confirmation: string): boolean =>
  club.status === 'suspended' && !holdsData(club) && confirmation === club.slug;

export const holdsData = ({ leagueCount, playerCount }: PlatformClubSummary): boolean =>
  leagueCount > 0 || playerCount > 0;

export function statusLabel({ status }: PlatformClubSummary, translate: Translate): string {
  switch (status) {
    case 'suspended':
      return translate('Suspenso', 'Suspended', 'Suspendido');
    case 'provisioning':
      return translate('A preparar', 'Preparing', 'Preparando');
    case 'pending_deletion':
      return translate('Eliminação pendente', 'Pending deletion', 'Eliminación pendiente');
    default:
      return translate('Ativo', 'Active', 'Activo');
  }
}

export function formatDate(value: string | undefined, language: AppLanguage): string {
  const date = new Date(value ?? '');
  if (Number.isNaN(date.getTime())) return '—';
  return dateFormat(language, { day: '2-digit', month: 'short', year: 'numeric' }).format(date);
}

/** The origin of the app for players and club admins. In development, it is the same as for platform admins. */
export function appOrigin({ hostname, origin }: Pick<Location, 'hostname' | 'origin'>): string {
  const isLoopback = /^(?:.+\.)?localhost$/.test(hostname) || hostname === '127.0.0.1';
  return isLoopback ? origin : `https://${appWebHost}`;
}

export const getSupportAppUrl = (origin: string, sessionId: string, handoffCode: string): string =>
  `${origin}/support/${encodeURIComponent(sessionId)}/${encodeURIComponent(handoffCode)}`;
