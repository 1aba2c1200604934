import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { LeagueMember } from '../../../core/data/competition/league-member.record';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { naturalOrder } from '../../../core/language/text-order';
import { cleanedTexts, getClubChatContextKey } from '../../../domain/chat/channels/channel.rules';
import { normalizeMentionQuery } from '../../../domain/chat/messages/mentions.rules';

/** One row of the mention picker. */
export interface ChatMentionCandidate {
  readonly userId: string;
  readonly displayName: string;
  /** What stands in the message after "@". */
  readonly mentionLabel: string;
  /** The mentioned user is notified under this league. */
  readonly leagueId: string;
  readonly nickname: string;
  readonly email: string;
  readonly avatarUrl: string;
  readonly contextLabel: string;
  readonly secondaryLabel: string;
  readonly searchBlob: string;
}

export interface KnownProfile {
  readonly name: string;
  readonly nickname: string;
  readonly email: string;
  readonly avatarUrl: string;
}

/** All that is known of the people around a channel. */
export interface MentionScene {
  readonly channel: ChatChannel;
  readonly leagueId: string;
  readonly leagueMembers: readonly LeagueMember[];
  readonly divisionMembers: readonly DivisionMember[];
  readonly clubPlayers: readonly ClubPlayer[];
  readonly profiles: ReadonlyMap<string, KnownProfile>;
  readonly divisionOf: (divisionId: string) => Division | undefined;
  readonly currentUserId: string;
}

const mostCandidates = 250;
const longestLabel = 120;

export const linkedLeagueIds = ({ leagueId, sharedLeagueIds = [] }: ChatChannel): string[] =>
  cleanedTexts([leagueId, ...sharedLeagueIds]).sort();

export const divisionIdsOf = ({ divisionId, allowedDivisionIds = [] }: ChatChannel): string[] =>
  cleanedTexts([divisionId, ...allowedDivisionIds]);

export const isClubWide = ({ clubWideAccess, type }: ChatChannel): boolean =>
  clubWideAccess === true || type === 'global';

/** The club of a channel, by its own mark, by its group, or else the one that is open. */
export function clubIdOf({ clubAccountId, sharedGroupId = '' }: ChatChannel, openClubId = ''): string {
  const group = getClubChatContextKey('');
  const ofGroup = sharedGroupId.startsWith(group) ? sharedGroupId.slice(group.length).trim() : '';
  return clubAccountId?.trim() || ofGroup || openClubId.trim();
}

const isPlaying = ({ seasonPlaceholder, seasonRosterExit, leagueStatus }: DivisionMember): boolean =>
  !seasonPlaceholder && !seasonRosterExit && (leagueStatus === 'active' || leagueStatus === 'substitute');

const accessModeOf = ({ accessMode, type }: ChatChannel) =>
  accessMode ?? (type === 'match' ? 'players' : type === 'division' ? 'divisions' : 'league');

export function getEligibleUserIds(scene: MentionScene): Set<string> {
  const { channel, clubPlayers } = scene;
  const linked = linkedLeagueIds(channel);
  const members = scene.leagueMembers.filter(
    ({ leagueId, status }) => linked.includes(leagueId) && status === 'active',
  );
  const leagueUserIds = members.map(({ userId }) => userId);
  const admins = members.filter(({ role }) => role !== 'player').map(({ userId }) => userId);
  const playing = scene.divisionMembers.filter(isPlaying);
  const ofDivisions = (divisionIds: readonly string[]) =>
    playing.filter(({ divisionId }) => divisionIds.includes(divisionId)).map(({ userId }) => userId);
  const inLeague = (userIds: readonly string[]) => userIds.filter((userId) => leagueUserIds.includes(userId));
  const named = (names: readonly string[] = []) => usersNamed(names, playing);
  const { type, allowedUserIds = [], allowedPlayerNames = [], allowedDivisionIds = [] } = channel;
  const mode = accessModeOf(channel);

  function found(): readonly string[] {
    if (channel.writeMode === 'admins' || mode === 'admins') return admins;
    if (type === 'global' || mode === 'league') {
      const players = clubPlayers.filter(({ accountStatus }) => accountStatus === 'active');
      return isClubWide(channel) ? [...leagueUserIds, ...players.map(({ userId = '' }) => userId)] : leagueUserIds;
    }
    if (mode === 'players' || type === 'match') {
      const { participantUserIds = [], participantNames = [] } = channel;
      const players = [
        ...participantUserIds,
        ...allowedUserIds,
        ...named([...participantNames, ...allowedPlayerNames]),
      ];
      return type === 'custom' ? [...players, ...admins] : inLeague([...players, ...admins]);
    }
    if (mode === 'divisions' || type === 'division') {
      return inLeague([...ofDivisions(divisionIdsOf(channel)), ...allowedUserIds, ...admins]);
    }
    const isLimited = [allowedDivisionIds, allowedUserIds, allowedPlayerNames].some((list) => list.length > 0);
    if (!isLimited) return leagueUserIds;
    return [...ofDivisions(allowedDivisionIds), ...allowedUserIds, ...named(allowedPlayerNames), ...admins];
  }
  return new Set(cleanedTexts(found()));
}

/** Only a name that one person alone bears tells who is meant. */
function usersNamed(names: readonly string[], members: readonly DivisionMember[]): string[] {
  const bearers = new Map<string, Set<string>>();
  for (const { userId, displayName, nickname = '', email = '' } of members) {
    for (const key of [displayName, nickname, email].map(normalizeMentionQuery).filter(Boolean)) {
      bearers.set(key, (bearers.get(key) ?? new Set()).add(userId));
    }
  }
  return names.flatMap((name) => {
    const found = bearers.get(normalizeMentionQuery(name));
    return found?.size === 1 ? [...found] : [];
  });
}

const firstFilled = (...texts: readonly (string | undefined)[]): string =>
  texts.map((text) => text?.trim()).find(Boolean) ?? '';

type Person = Omit<ChatMentionCandidate, 'mentionLabel' | 'secondaryLabel'>;

function personOf(userId: string, scene: MentionScene): Person {
  const { channel } = scene;
  const rows = scene.divisionMembers.filter((member) => member.userId === userId);
  const row =
    rows.find(({ divisionId }) => divisionIdsOf(channel).includes(divisionId)) ??
    rows.find(({ leagueStatus }) => leagueStatus === 'active') ??
    rows[0];
  const player = scene.clubPlayers.find((card) => card.userId?.trim() === userId && card.accountStatus === 'active');
  const profile = scene.profiles.get(userId);
  const place = channel.participantUserIds?.indexOf(userId) ?? -1;
  const displayName =
    firstFilled(profile?.name, row?.displayName, player?.displayName, channel.participantNames?.[place]) ||
    `Jogador ${userId.slice(0, 6)}`;
  const nickname = firstFilled(profile?.nickname, row?.nickname, player?.nickname);
  const email = firstFilled(profile?.email, row?.email, player?.email);
  const division = (row && scene.divisionOf(row.divisionId)?.name) ?? '';
  return {
    userId,
    displayName,
    leagueId: leagueOfMention(userId, scene),
    nickname,
    email,
    avatarUrl: firstFilled(profile?.avatarUrl, row?.avatarUrl),
    contextLabel: division || nickname || email,
    searchBlob: normalizeMentionQuery([displayName, nickname, email, division, userId].filter(Boolean).join(' ')),
  };
}

function leagueOfMention(userId: string, { channel, leagueId, leagueMembers }: MentionScene): string {
  const linked = linkedLeagueIds(channel);
  const preferred = linked.includes(leagueId.trim()) ? leagueId.trim() : channel.leagueId;
  const own = leagueMembers
    .filter((member) => member.userId === userId && member.status === 'active' && linked.includes(member.leagueId))
    .map((member) => member.leagueId);
  return own.includes(preferred) ? preferred : (own[0] ?? (preferred || (linked[0] ?? '')));
}

/** Everybody who can be mentioned, by name; who shares a name with another is told apart. */
export function mentionCandidates(scene: MentionScene): ChatMentionCandidate[] {
  const people = [...getEligibleUserIds(scene)]
    .filter((userId) => userId !== scene.currentUserId)
    .map((userId) => personOf(userId, scene));
  const counts = new Map<string, number>();
  for (const { displayName } of people) {
    const key = normalizeMentionQuery(displayName);
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  return people
    .map((person) => {
      const { userId, displayName, nickname, email, contextLabel } = person;
      if (counts.get(normalizeMentionQuery(displayName)) === 1) {
        return { ...person, mentionLabel: displayName, secondaryLabel: contextLabel };
      }
      const tag = nickname || email.split('@')[0] || userId.slice(0, 8);
      return {
        ...person,
        mentionLabel: `${displayName} (${tag})`.slice(0, longestLabel),
        secondaryLabel: email || contextLabel || userId.slice(0, 8),
      };
    })
    .sort((a, b) => naturalOrder(a.displayName, b.displayName) || (a.userId < b.userId ? -1 : 1))
    .slice(0, mostCandidates);
}
