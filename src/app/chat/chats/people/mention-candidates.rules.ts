import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ClubPeople, ClubPerson } from '../../../core/data/clubs/club-person.record';
import type { Division } from '../../../core/data/competition/division.record';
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

/** All that is known of the people around a channel. */
export interface MentionScene {
  readonly channel: ChatChannel;
  readonly leagueId: string;
  /** Of the channel's club. */
  readonly people: ClubPeople;
  readonly divisionOf: (divisionId: string) => Division | undefined;
  readonly currentUserId: string;
}

const mostCandidates = 250;
const longestLabel = 120;

const linkedLeagueIds = ({ leagueId, sharedLeagueIds = [] }: ChatChannel): string[] =>
  cleanedTexts([leagueId, ...sharedLeagueIds]).sort();

const divisionIdsOf = ({ divisionId, allowedDivisionIds = [] }: ChatChannel): string[] =>
  cleanedTexts([divisionId, ...allowedDivisionIds]);

const isClubWide = ({ clubWideAccess, type }: ChatChannel): boolean => clubWideAccess === true || type === 'global';

/** The club of a channel, by its own mark, by its group, or else the one that is open. */
export function clubIdOf({ clubAccountId, sharedGroupId = '' }: ChatChannel, openClubId = ''): string {
  const group = getClubChatContextKey('');
  const ofGroup = sharedGroupId.startsWith(group) ? sharedGroupId.slice(group.length).trim() : '';
  return clubAccountId?.trim() || ofGroup || openClubId.trim();
}

const accessModeOf = ({ accessMode, type }: ChatChannel) =>
  accessMode ?? (type === 'match' ? 'players' : type === 'division' ? 'divisions' : 'league');

export function getEligibleUserIds({ channel, people }: Pick<MentionScene, 'channel' | 'people'>): Set<string> {
  const { type, writeMode, allowedUserIds = [], allowedPlayerNames = [], allowedDivisionIds = [] } = channel;
  const mode = accessModeOf(channel);
  const named = new Set(cleanedTexts([...(channel.participantUserIds ?? []), ...allowedUserIds]));
  const isAmong = (some: readonly string[], all: readonly string[]) => some.some((one) => all.includes(one));
  const linked = linkedLeagueIds(channel);
  const runs = ({ runsClub, runsLeagueIds }: ClubPerson) => runsClub || isAmong(runsLeagueIds, linked);
  const isInLeague = ({ leagueIds }: ClubPerson) => isAmong(leagueIds, linked);
  const playsIn = (divisionIds: readonly string[]) => (person: ClubPerson) => isAmong(person.divisionIds, divisionIds);

  const isEligible = ((): ((person: ClubPerson, userId: string) => boolean) => {
    if (writeMode === 'admins' || mode === 'admins') return runs;
    if (type === 'global' || mode === 'league') return isClubWide(channel) ? () => true : isInLeague;
    if (mode === 'players' || type === 'match') {
      return (person, userId) => runs(person) || (named.has(userId) && (type === 'custom' || isInLeague(person)));
    }
    if (mode === 'divisions' || type === 'division') {
      const isThere = playsIn(divisionIdsOf(channel));
      return (person, userId) =>
        runs(person) || (isInLeague(person) && (isThere(person) || allowedUserIds.includes(userId)));
    }
    const isLimited = [allowedDivisionIds, allowedUserIds, allowedPlayerNames].some((list) => list.length > 0);
    if (!isLimited) return isInLeague;
    const isThere = playsIn(allowedDivisionIds);
    return (person, userId) => runs(person) || isThere(person) || allowedUserIds.includes(userId);
  })();
  return new Set([...people].filter(([userId, person]) => isEligible(person, userId)).map(([userId]) => userId));
}

type Person = Omit<ChatMentionCandidate, 'mentionLabel' | 'secondaryLabel'> & { readonly division: string };

function personOf(userId: string, person: ClubPerson, scene: MentionScene): Person {
  const { channel, divisionOf } = scene;
  const own = divisionIdsOf(channel);
  const divisionId = person.divisionIds.find((id) => own.includes(id)) ?? person.divisionIds[0];
  const displayName = shownName(person.name) || `Jogador ${userId.slice(0, 6)}`;
  const nickname = shownName(person.nickname);
  const division = (divisionId && divisionOf(divisionId)?.name) ?? '';
  return {
    userId,
    displayName,
    leagueId: leagueOfMention(person, scene),
    nickname,
    avatarUrl: person.avatarUrl,
    division,
    contextLabel: division || nickname,
    searchBlob: normalizeMentionQuery([displayName, nickname, division, userId].filter(Boolean).join(' ')),
  };
}

function leagueOfMention({ leagueIds }: ClubPerson, { channel, leagueId }: MentionScene): string {
  const linked = linkedLeagueIds(channel);
  const preferred = linked.includes(leagueId.trim()) ? leagueId.trim() : channel.leagueId;
  const own = leagueIds.filter((id) => linked.includes(id));
  return own.includes(preferred) ? preferred : (own[0] ?? (preferred || (linked[0] ?? '')));
}

/** Everybody who can be mentioned and whom `query` finds, by name; who shares a name with another is told apart. */
export function mentionCandidates(scene: MentionScene, query = ''): ChatMentionCandidate[] {
  const eligible = getEligibleUserIds(scene);
  const people = [...scene.people]
    .filter(([userId]) => eligible.has(userId) && userId !== scene.currentUserId)
    .map(([userId, person]) => personOf(userId, person, scene));
  const namesakes = groupedBy(people, ({ displayName }) => normalizeMentionQuery(displayName));
  return people
    .filter(({ searchBlob }) => searchBlob.includes(normalizeMentionQuery(query)))
    .sort((a, b) => naturalOrder(a.displayName, b.displayName) || (a.userId < b.userId ? -1 : 1))
    .slice(0, mostCandidates)
    .map(({ division, ...person }) => {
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
