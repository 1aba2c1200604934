import type { DivisionMember, MemberProfile } from '../../core/data/competition/division-member.record';

export type AccountSettings = Pick<DivisionMember, 'accountStatus' | 'accountRole' | 'role' | 'leagueStatus'>;

export const newMemberSettings: AccountSettings = {
  accountStatus: 'local',
  accountRole: 'user',
  role: 'player',
  leagueStatus: 'active',
};

const playingStatuses = ['active', 'substitute'];

/** Selects the user's place in a league: preferably one as an active player, or else one as a substitute. */
export const pickMembership = (members: readonly DivisionMember[]): DivisionMember | undefined =>
  members
    .filter(({ leagueStatus }) => playingStatuses.includes(leagueStatus))
    .sort(
      (a, b) =>
        playingStatuses.indexOf(a.leagueStatus) - playingStatuses.indexOf(b.leagueStatus) ||
        (a.displayName < b.displayName ? -1 : Number(a.displayName > b.displayName)),
    )[0];

export const withSettings = (member: DivisionMember, settings: Partial<AccountSettings>): DivisionMember => ({
  ...member,
  accountStatus: settings.accountStatus ?? member.accountStatus,
  accountRole: settings.accountRole ?? member.accountRole,
  role: settings.role ?? member.role,
  leagueStatus: settings.leagueStatus ?? member.leagueStatus,
});

export function withProfile(member: DivisionMember, profile: MemberProfile, updatedAt: string): DivisionMember {
  if (member.userId !== profile.userId) return member;
  return {
    ...member,
    displayName: profile.displayName?.trim() || member.displayName,
    nickname: profile.nickname?.trim() ?? member.nickname,
    email: profile.email?.trim() || member.email,
    avatarUrl: profile.avatarUrl?.trim() ?? member.avatarUrl,
    updatedAt,
  };
}

const textKey = (text: string | undefined): string => (text ?? '').trim().toLowerCase().replace(/\s+/g, ' ');

type Newcomer = Pick<DivisionMember, 'displayName' | 'nickname' | 'email'>;

/** Whether a newcomer is already a member. Compares the email addresses, or else the names and nicknames. */
export const isAlreadyAmong = (members: readonly DivisionMember[], { displayName, nickname, email }: Newcomer) =>
  members.some((member) =>
    email
      ? textKey(member.email) === textKey(email)
      : textKey(member.displayName) === textKey(displayName) && textKey(member.nickname) === textKey(nickname),
  );

export function buildLocalMember(divisionId: string, newcomer: Newcomer, now: Date): DivisionMember {
  const slug = newcomer.displayName
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
  const key = `${slug || 'player'}-${now.getTime()}`;
  return {
    ...newMemberSettings,
    ...newcomer,
    id: `division-member-${divisionId}-${key}`,
    divisionId,
    userId: `local-player-${key}`,
    createdAt: now.toISOString(),
  };
}
