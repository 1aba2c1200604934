import type { ClubAccountMember } from '../../core/data/clubs/club-account.record';
import type { ClubPlayer } from '../../core/data/people/club-player.record';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { naturalOrder } from '../../core/language/text-order';
import { emailKey } from '../../core/names/text-keys';
import { isRealUserId } from '../../core/names/person-id.rules';
import { disabledPeople } from '../shared/disabled-people.rules';

type Profile = Pick<UserProfile, 'id' | 'name' | 'email'>;

/** A person of the club who can sign in. */
export interface ActiveAccountDirectoryEntry {
  readonly playerId: string;
  readonly userId: string;
  readonly displayName: string;
  readonly email: string;
}

export interface LeagueAdminDirectoryItem {
  readonly userId: string;
  readonly role: 'super_admin' | 'league_admin';
  readonly displayName: string;
  readonly email?: string;
  readonly isCurrentUser: boolean;
  /** The club has disabled the account. The role applies again once the account is enabled. */
  readonly isDisabled: boolean;
  /** This admin has neither a user profile nor an active card in the club. */
  readonly isOrphan: boolean;
}

export function buildActiveAccountDirectory(
  players: readonly ClubPlayer[],
  profiles: ReadonlyMap<string, Profile>,
): readonly ActiveAccountDirectoryEntry[] {
  const entries = new Map<string, ActiveAccountDirectoryEntry>();
  const disabled = disabledPeople(players);
  for (const { id, userId, email = '', displayName, accountStatus } of players) {
    if (accountStatus !== 'active' || !emailKey(email) || !isRealUserId(userId) || disabled.has(userId)) continue;
    const profile = profiles.get(userId);
    entries.set(emailKey(email), {
      playerId: id,
      userId,
      displayName: profile?.name || displayName,
      email: profile?.email || email,
    });
  }
  return [...entries.values()].sort(byName);
}

export interface AdminScene {
  readonly ownerUserId: string | undefined;
  readonly members: readonly ClubAccountMember[];
  readonly profiles: ReadonlyMap<string, Profile>;
  readonly accounts: readonly ActiveAccountDirectoryEntry[];
  readonly disabled: ReadonlySet<string>;
  /** Players of the selected league, with their names in its tables. */
  readonly roster: readonly { readonly userId: string; readonly name: string; readonly email?: string }[];
  readonly currentUser: Profile | null;
}

export function buildLeagueAdmins(scene: AdminScene): readonly LeagueAdminDirectoryItem[] {
  const { members, profiles, accounts, disabled, roster, currentUser } = scene;
  const ownerId = scene.ownerUserId?.trim() ?? '';
  const admins = members.filter(
    ({ userId, role, status }) => role === 'club_admin' && status === 'active' && userId !== ownerId,
  );

  const itemOf = (userId: string, invitedEmail?: string): LeagueAdminDirectoryItem => {
    const isCurrentUser = userId === currentUser?.id;
    const place = roster.find((member) => member.userId === userId);
    const account = accounts.find((entry) => entry.userId === userId);
    const profile = profiles.get(userId);
    const self = isCurrentUser ? currentUser : undefined;
    return {
      userId,
      role: userId === ownerId ? 'super_admin' : 'league_admin',
      displayName: place?.name || account?.displayName || profile?.name || self?.name || userId,
      email: place?.email || account?.email || profile?.email || invitedEmail || self?.email || undefined,
      isCurrentUser,
      isDisabled: userId !== ownerId && disabled.has(userId),
      isOrphan: userId !== ownerId && !profile && !account,
    };
  };
  return [
    ...(ownerId ? [itemOf(ownerId, members.find(({ userId }) => userId === ownerId)?.invitedEmail)] : []),
    ...admins.map(({ userId, invitedEmail }) => itemOf(userId, invitedEmail)),
  ].sort(byName);
}

/** Accounts that can become admin. Excludes admins, also those who have a second account with the same address. */
export function buildCandidates(
  accounts: readonly ActiveAccountDirectoryEntry[],
  admins: readonly LeagueAdminDirectoryItem[],
  currentUser: Profile | null,
): readonly ActiveAccountDirectoryEntry[] {
  const ids = new Set([currentUser?.id, ...admins.map(({ userId }) => userId)]);
  const emails = new Set([currentUser?.email, ...admins.map(({ email }) => email)].map(emailKey).filter(Boolean));
  return accounts.filter(({ userId, email }) => !ids.has(userId) && !emails.has(emailKey(email)));
}

const byName = (a: { readonly displayName: string }, b: { readonly displayName: string }): number =>
  naturalOrder(a.displayName, b.displayName);
