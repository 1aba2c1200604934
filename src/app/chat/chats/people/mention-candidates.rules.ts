import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { LeagueMember } from '../../../core/data/competition/league-member.record';
import type { ClubPlayer } from '../../../core/data/people/club-player.record';
import { naturalOrder } from '../../../core/language/text-order';
import { shownName } from '../../../core/names/shown-name.rules';
import { groupedBy } from '../../../core/tools/lists';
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
  readonly avatarUrl: string;
  /** The division, else the nickname. Nobody reads the address of another player here, nor finds one by it. */
  readonly contextLabel: string;
  readonly secondaryLabel: string;
  readonly searchBlob: string;
}

export interface KnownProfile {
  readonly name: string;
  readonly nickname: string;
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
  const { type, allowedUserIds = [], allowedPlayerNames = [], allowedDivisionIds = [] } = channel;
  const mode = accessModeOf(channel);

  function found(): readonly string[] {
    if (channel.writeMode === 'admins' || mode === 'admins') return admins;
    if (type === 'global' || mode === 'league') {
      const players = clubPlayers.filter(({ accountStatus }) => accountStatus === 'active');
      return isClubWide(channel) ? [...leagueUserIds, ...players.map(({ userId = '' }) => userId)] : leagueUserIds;
    }
    if (mode === 'players' || type === 'match') {
      const players = [...(channel.participantUserIds ?? []), ...allowedUserIds];
      return type === 'custom' ? [...players, ...admins] : inLeague([...players, ...admins]);
    }
    if (mode === 'divisions' || type === 'division') {
      return inLeague([...ofDivisions(divisionIdsOf(channel)), ...allowedUserIds, ...admins]);
    }
    const isLimited = [allowedDivisionIds, allowedUserIds, allowedPlayerNames].some((list) => list.length > 0);
    if (!isLimited) return leagueUserIds;
    return [...ofDivisions(allowedDivisionIds), ...allowedUserIds, ...admins];
  }
  return new Set(cleanedTexts(found()));
}

type Person = Omit<ChatMentionCandidate, 'mentionLabel' | 'secondaryLabel'>;

interface FoundPerson extends Person {
  readonly division: string;
  readonly isNamed: boolean;
}

/** Finds what is known of one user after the other. */
function personFinder(scene: MentionScene): (userId: string) => FoundPerson {
  const { channel, profiles, divisionOf } = scene;
  const rowsOf = groupedBy(scene.divisionMembers, ({ userId }) => userId);
  const cards = scene.clubPlayers.filter(({ accountStatus }) => accountStatus === 'active');
  const cardOf = groupedBy(cards, ({ userId = '' }) => userId.trim());
  const ownDivisions = divisionIdsOf(channel);
  return (userId) => {
    const rows = rowsOf.get(userId) ?? [];
    const row =
      rows.find(({ divisionId }) => ownDivisions.includes(divisionId)) ??
      rows.find(({ leagueStatus }) => leagueStatus === 'active') ??
      rows[0];
    const [player, profile] = [cardOf.get(userId)?.[0], profiles.get(userId)];
    const name = shownName(profile?.name, row?.displayName, player?.displayName);
    const displayName = name || `Jogador ${userId.slice(0, 6)}`;
    const nickname = shownName(profile?.nickname, row?.nickname, player?.nickname);
    const division = (row && divisionOf(row.divisionId)?.name) ?? '';
    return {
      userId,
      displayName,
      leagueId: leagueOfMention(userId, scene),
      nickname,
      avatarUrl: profile?.avatarUrl.trim() || row?.avatarUrl?.trim() || '',
      isNamed: name !== '',
      division,
      contextLabel: division || nickname,
      searchBlob: normalizeMentionQuery([displayName, nickname, division, userId].filter(Boolean).join(' ')),
    };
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

const peopleOf = (scene: MentionScene): FoundPerson[] =>
  [...getEligibleUserIds(scene)].filter((userId) => userId !== scene.currentUserId).map(personFinder(scene));

/** Nobody can search for them before their profiles are read. */
export const namelessUserIds = (scene: MentionScene): string[] =>
  peopleOf(scene)
    .filter(({ isNamed }) => !isNamed)
    .map(({ userId }) => userId);

/** Everybody who can be mentioned and whom `query` finds, by name; who shares a name with another is told apart. */
export function mentionCandidates(scene: MentionScene, query = ''): ChatMentionCandidate[] {
  const people = peopleOf(scene);
  const namesakes = groupedBy(people, ({ displayName }) => normalizeMentionQuery(displayName));
  return people
    .filter(({ searchBlob }) => searchBlob.includes(normalizeMentionQuery(query)))
    .sort((a, b) => naturalOrder(a.displayName, b.displayName) || (a.userId < b.userId ? -1 : 1))
    .slice(0, mostCandidates)
    .map(({ division, isNamed: _, ...person }) => {
      const { userId, displayName, nickname, contextLabel } = person;
      const others = (namesakes.get(normalizeMentionQuery(displayName)) ?? []).filter((one) => one.userId !== userId);
      if (others.length === 0) return { ...person, mentionLabel: displayName, secondaryLabel: contextLabel };
      const isOwn = (tag: string) => tag !== '' && others.every((one) => one.nickname !== tag && one.division !== tag);
      const tag = [nickname, division].find(isOwn) ?? userId.slice(0, 8);
      return {
        ...person,
        mentionLabel: `${displayName} (${tag})`.slice(0, longestLabel),
        secondaryLabel: [...new Set([contextLabel, tag])].filter(Boolean).join(' · '),
      };
    });
}
