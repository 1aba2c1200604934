import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ClubPeople, ClubPerson } from '../../../core/data/clubs/club-person.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Match } from '../../../core/data/matches/match.record';
import { naturalOrder } from '../../../core/language/text-order';
import { listedName, nameMarker, type ListedName } from '../../../core/names/alike-names.rules';
import { parentsOf } from '../../../core/names/competition-id.rules';
import { peopleOnCourt } from '../../../core/names/match-player-name.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { shownName } from '../../../core/names/shown-name.rules';
import { isFoundIn } from '../../../core/names/text-keys';
import { cleanedTexts, getClubChatContextKey } from '../../../domain/chat/channels/channel.rules';
import { normalizeMentionQuery } from '../../../domain/chat/messages/mentions.rules';

export interface ChatMentionCandidate {
  readonly userId: string;
  readonly displayName: string;
  /** The name after "@" in the message. */
  readonly mentionLabel: string;
  /** The league to which the notification of the mentioned user belongs. */
  readonly leagueId: string;
  readonly nickname: string;
  readonly avatarUrl: string;
  /** The division or the nickname. For privacy, email addresses are neither shown nor searched. */
  readonly contextLabel: string;
  readonly secondaryLabel: string;
  readonly searchBlob: string;
}

/** The data for the names of people in a channel. */
export interface NamesScene {
  readonly channel: ChatChannel;
  /** The match of the channel. Undefined for other channels, and until it is loaded. */
  readonly match: Match | undefined;
  /** The people of the channel's club. */
  readonly people: ClubPeople;
  readonly divisionOf: (divisionId: string) => Division | undefined;
  /** Returns the places in a division, or an empty list until they are loaded. */
  readonly placesIn: (divisionId: string) => readonly DivisionMember[];
  readonly leagueNameOf: (leagueId: string) => string | undefined;
}

export interface MentionScene extends NamesScene {
  readonly leagueId: string;
  readonly currentUserId: string;
}

const mostCandidates = 250;
const longestLabel = 120;

const linkedLeagueIds = ({ leagueId, sharedLeagueIds = [] }: ChatChannel): string[] =>
  cleanedTexts([leagueId, ...sharedLeagueIds]).sort();

const divisionIdsOf = ({ divisionId, allowedDivisionIds = [] }: ChatChannel): string[] =>
  cleanedTexts([divisionId, ...allowedDivisionIds]);

const isClubWide = ({ clubWideAccess, type }: ChatChannel): boolean => clubWideAccess === true || type === 'global';

/** The club of a channel: its own field, the club of its group, or the selected club. */
export function clubIdOf({ clubAccountId, sharedGroupId = '' }: ChatChannel, openClubId = ''): string {
  const group = getClubChatContextKey('');
  const ofGroup = sharedGroupId.startsWith(group) ? sharedGroupId.slice(group.length).trim() : '';
  return clubAccountId?.trim() || ofGroup || openClubId.trim();
}

const accessModeOf = ({ accessMode, type }: ChatChannel) =>
  accessMode ?? (type === 'match' ? 'players' : type === 'division' ? 'divisions' : 'league');

export function getEligibleUserIds({ channel, match, people }: NamesScene): Set<string> {
  const { type, writeMode, allowedPlayerNames = [], allowedDivisionIds = [] } = channel;
  const { participantUserIds = [], allowedUserIds = [], allowedPlayerIds = [] } = channel;
  const mode = accessModeOf(channel);
  const onCourt = match ? peopleOnCourt(match).map(({ id }) => id) : [];
  const listed = cleanedTexts([...participantUserIds, ...allowedUserIds, ...allowedPlayerIds, ...onCourt]);
  const isAmong = (some: readonly string[], all: readonly string[]) => some.some((one) => all.includes(one));
  const linked = linkedLeagueIds(channel);
  const runs = ({ runsClub, runsLeagueIds }: ClubPerson) => runsClub || isAmong(runsLeagueIds, linked);
  const isInLeague = ({ leagueIds }: ClubPerson) => isAmong(leagueIds, linked);
  // A card can be listed before its player has an account.
  const isListed = ({ cardIds }: ClubPerson, userId: string) => isAmong([userId, ...cardIds], listed);
  const playsIn = (divisionIds: readonly string[]) => (person: ClubPerson) => isAmong(person.divisionIds, divisionIds);

  const isEligible = ((): ((person: ClubPerson, userId: string) => boolean) => {
    if (writeMode === 'admins' || mode === 'admins') return runs;
    if (type === 'global' || mode === 'league') return isClubWide(channel) ? () => true : isInLeague;
    if (mode === 'players' || type === 'match') {
      return (person, userId) =>
        runs(person) || (isListed(person, userId) && (type === 'custom' || isInLeague(person)));
    }
    if (mode === 'divisions' || type === 'division') {
      const isThere = playsIn(divisionIdsOf(channel));
      return (person, userId) => runs(person) || (isInLeague(person) && (isThere(person) || isListed(person, userId)));
    }
    if ([allowedDivisionIds, listed, allowedPlayerNames].every((list) => list.length === 0)) return isInLeague;
    const isThere = playsIn(allowedDivisionIds);
    return (person, userId) => runs(person) || isThere(person) || isListed(person, userId);
  })();
  return new Set([...people].filter(([userId, person]) => isEligible(person, userId)).map(([userId]) => userId));
}

/** The person's division in this channel, or else any division of the person. */
const divisionIdIn = (channel: ChatChannel, { divisionIds }: ClubPerson): string | undefined =>
  divisionIds.find((id) => divisionIdsOf(channel).includes(id)) ?? divisionIds[0];

const nameOf = ({ name }: ClubPerson): string => shownName(name) || 'Jogador';

/** Returns a function for the names in a channel, by account. It adds a mark if people have the same name. */
export function namesInChannel(scene: NamesScene): (userId: string, name: string) => string {
  const { channel, divisionOf, placesIn, leagueNameOf } = scene;
  const ids = new Map<string, string>();
  const whereIs = (divisionId = '') => ({
    division: divisionOf(divisionId)?.name,
    league: leagueNameOf(parentsOf(divisionId)?.leagueId ?? ''),
  });
  const people = [...getEligibleUserIds(scene)].map((userId): ListedName => {
    const person = scene.people.get(userId)!;
    const divisionId = divisionIdIn(channel, person);
    const place = divisionId ? placesIn(divisionId).find((one) => one.userId === userId) : undefined;
    const id = (place && personIdOf(place)) || userId;
    ids.set(userId, id);
    return {
      id,
      called: nameOf(person),
      // The name on the card can differ from the account's: "João Silva (Joca)".
      name: place?.displayName,
      nickname: person.nickname,
      ...whereIs(divisionId),
      since: place?.createdAt,
    };
  });
  // Players without an account count, too: names have the same marks here as in the division tables.
  const others = divisionIdsOf(channel).flatMap((id) =>
    placesIn(id)
      .filter(({ userId }) => !ids.has(userId))
      .map((place) => ({ ...listedName(place), ...whereIs(id) })),
  );
  const mark = nameMarker([...people, ...others]);
  return (userId, name) => mark(ids.get(userId) ?? userId, name);
}

type Person = Omit<ChatMentionCandidate, 'mentionLabel' | 'secondaryLabel'>;

function personOf(userId: string, person: ClubPerson, scene: MentionScene): Person {
  const { channel, divisionOf } = scene;
  const divisionId = divisionIdIn(channel, person);
  const displayName = nameOf(person);
  const nickname = shownName(person.nickname);
  const division = (divisionId && divisionOf(divisionId)?.name) ?? '';
  return {
    userId,
    displayName,
    leagueId: leagueOfMention(person, scene),
    nickname,
    avatarUrl: person.avatarUrl,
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

/** The people who can be mentioned and match `query`, sorted by name. */
export function mentionCandidates(scene: MentionScene, query = ''): ChatMentionCandidate[] {
  const eligible = getEligibleUserIds(scene);
  const called = namesInChannel(scene);
  return [...scene.people]
    .filter(([userId]) => eligible.has(userId) && userId !== scene.currentUserId)
    .map(([userId, person]) => personOf(userId, person, scene))
    .filter(({ searchBlob }) => isFoundIn(searchBlob, normalizeMentionQuery(query)))
    .sort((a, b) => naturalOrder(a.displayName, b.displayName) || (a.userId < b.userId ? -1 : 1))
    .slice(0, mostCandidates)
    .map((person) => ({
      ...person,
      mentionLabel: called(person.userId, person.displayName).slice(0, longestLabel),
      secondaryLabel: person.contextLabel,
    }));
}
