import type { ClubAccount } from '../../core/data/clubs/club-account.record';
import type { League } from '../../core/data/leagues/league.record';
import { clubInitials } from '../../core/names/initials';

export interface ClubIdentity {
  readonly name: string;
  readonly logoUrl: string;
  readonly logoStoragePath: string;
  readonly initials: string;
}

/** Name and logo of the selected club. Older leagues have no club record, so they store both themselves. */
export function clubIdentity(club: Partial<ClubAccount> | null, league: Partial<League> | null): ClubIdentity {
  const name = club?.name || league?.clubName || '';
  const logoUrl = club?.logoUrl || league?.clubLogoUrl || '';
  const logoStoragePath = club?.logoStoragePath || league?.clubLogoStoragePath || '';
  return { name, logoUrl, logoStoragePath, initials: clubInitials(name) };
}
