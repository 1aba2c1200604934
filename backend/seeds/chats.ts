/*
 * Turns short lists of lines into stored chat channels. The exported functions each describe one
 * kind of channel and hand it to `addChannel`, which writes the messages and then a chat document
 * that sums up the last of them. `markRead` takes its counts from that chat document, so it has to
 * run after the channel has been added. The id functions let callers address a channel again
 * without keeping it.
 */
import type { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import { hoursFrom } from './calendar';
import { divisionIdOf, divisionName, type League } from './seeded-leagues';
import type { Club, Person } from './seeded-people';

/** With `systemKind`, the app posts the message for the sender. `step` then describes an event of a match. */
export type Line = readonly [sender: Person, text: string, systemKind?: string, step?: Fields];

/** The general channel, which all leagues of the club share. */
export function addGeneralChannel(draft: Draft, club: Club, leagues: readonly League[], lines: readonly Line[]): void {
  // Sorting makes the channel's `leagueId` independent of the order in which the caller lists the
  // leagues: "liga-de-verao" comes before "liga-noturna". The list must not be empty.
  const leagueIds = leagues.map((league) => league.id).sort();
  addChannel(draft, leagues, lines, {
    id: generalChannelIdOf(club),
    leagueId: leagueIds[0]!,
    type: 'global',
    writeMode: 'all',
    accessMode: 'league',
    allowedDivisionIds: [],
    title: 'Geral',
    subtitle: 'Canal geral do clube',
    sharedGroupId: `club:${club.id}`,
    sharedLeagueIds: leagueIds,
    clubWideAccess: true,
    friendlyMatchesEnabled: true,
    matchPublicationsEnabled: false,
  });
}

export function addDivisionChannel(draft: Draft, league: League, order: number, lines: readonly Line[]): void {
  // `order` is the number of the division in its league. It goes into the id, the title and the
  // access list, so all three name the same division.
  const divisionId = divisionIdOf(league, order);
  addChannel(draft, [league], lines, {
    id: divisionChannelIdOf(league, order),
    leagueId: league.id,
    type: 'division',
    writeMode: 'members',
    accessMode: 'divisions',
    allowedDivisionIds: [divisionId],
    title: divisionName(order),
    subtitle: `${divisionName(order)} · canal da divisão`,
    sharedLeagueIds: [league.id],
    clubWideAccess: false,
    divisionId,
    friendlyMatchesEnabled: false,
    matchPublicationsEnabled: true,
  });
}

export interface MatchChannel {
  readonly matchId: string;
  readonly division: number;
  readonly round: number;
  /**
   * Four players in seat order: the first two form one team, the last two the other, as the title
   * shows.
   */
  readonly players: readonly Person[];
  /** The time of the last message. */
  readonly latest: Date;
  /**
   * If set, the chat is stored as archived by this person, at the time of the last message.
   */
  readonly archivedBy?: Person;
}

export const matchChannelIdOf = (league: League, matchId: string): string => `${league.id}__match__${matchId}`;
export const divisionChannelIdOf = (league: League, order: number): string =>
  `${league.id}__division__${divisionIdOf(league, order)}`;
export const generalChannelIdOf = (club: Club): string => `${club.id}__global`;

export function addMatchChannel(draft: Draft, league: League, match: MatchChannel, lines: readonly Line[]): void {
  const { matchId, players, latest, archivedBy } = match;
  const [a, b, c, d] = players.map(({ name }) => name);
  // These fields replace the defaults in `addChannel`, including the empty participant lists and,
  // for an archived match, the status "active". Without `archivedBy`, the spread adds nothing.
  const channel = {
    id: matchChannelIdOf(league, matchId),
    leagueId: league.id,
    type: 'match',
    writeMode: 'members',
    accessMode: 'players',
    allowedDivisionIds: [],
    title: `${a} / ${b} vs ${c} / ${d}`,
    subtitle: `${divisionName(match.division)} · Jornada ${match.round}`,
    sharedLeagueIds: [league.id],
    clubWideAccess: false,
    divisionId: divisionIdOf(league, match.division),
    matchId,
    participantUserIds: players.map(({ uid }) => uid),
    participantNames: players.map(({ name }) => name),
    friendlyMatchesEnabled: false,
    matchPublicationsEnabled: false,
    ...(archivedBy && { status: 'archived', archivedAt: latest.toISOString(), archivedByUserId: archivedBy.uid }),
  };
  addChannel(draft, [league], lines, channel, latest);
}

/**
 * Names just the fields that `addChannel` needs from every channel. The others pass through to the
 * chat document.
 */
interface Channel extends Fields {
  readonly id: string;
  readonly leagueId: string;
  readonly type: string;
}

/**
 * Writes the messages of a channel and its chat document. Needs at least one league and one line,
 * because the chat takes its creation time from the first league and its summary from the last
 * message.
 */
function addChannel(
  draft: Draft,
  leagues: readonly League[],
  lines: readonly Line[],
  channel: Channel,
  latest = hoursFrom(draft.now, -5),
): void {
  const created = leagues[0]!.started;
  const messages = lines.map(([sender, text, systemKind, step], index) => {
    // Messages are five hours apart and end at `latest`. With three lines, the offsets are -10, -5
    // and 0 hours.
    const sent = hoursFrom(latest, (index + 1 - lines.length) * 5);
    // The sequence starts at 1 and ends the id, so ids stay unique within a channel. A system
    // message shows "Sistema" as its sender but keeps the uid of the person behind it, whose name
    // moves to `toldByName`.
    return {
      id: `${channel.leagueId}-${channel.type}-${channel.id}-${index + 1}`,
      schemaVersion: 2,
      leagueId: channel.leagueId,
      channelLeagueIds: leagues.map((league) => league.id).sort(),
      channel: channel.type,
      channelId: channel.id,
      sequence: index + 1,
      countsTowardUnread: true,
      notificationEvent: systemKind !== undefined,
      senderName: systemKind ? 'Sistema' : sender.name,
      senderUserId: sender.uid,
      ...(systemKind && { toldByName: sender.name }),
      text,
      sentAt: sent.toISOString(),
      createdAt: sent.toISOString(),
      kind: systemKind ? 'system' : 'user',
      ...(systemKind && { systemKind }),
      ...(step && { step }),
      ...('divisionId' in channel && { divisionId: channel['divisionId']! }),
      ...('matchId' in channel && { matchId: channel['matchId']! }),
      reactionsByUser: {},
      read: true,
      firestoreCreatedAt: Timestamp.at(sent),
      updatedAt: Timestamp.at(sent),
    };
  });
  for (const message of messages) draft.set(`messages/${message.id}`, message);

  const last = messages.at(-1)!;
  // The order of the spread matters: defaults stand before `...channel`, so that a channel can
  // override them, and values taken from the messages stand after it, so that a channel can't.
  // `messageCount` equals the last sequence because numbering starts at 1.
  draft.set(`chats/${channel.id}`, {
    status: 'active',
    allowedUserIds: [],
    allowedPlayerNames: [],
    participantUserIds: [],
    participantNames: [],
    adminVisible: true,
    ...channel,
    createdAt: created.toISOString(),
    updatedAt: last.createdAt,
    chatSchemaVersion: 2,
    counterEpoch: `epoch-${channel.id}`,
    messageCount: last.sequence,
    messageCountUpdatedAt: last.firestoreCreatedAt,
    lastMessageId: last.id,
    lastMessageText: last.text,
    lastMessageAt: last.createdAt,
    lastMessageLeagueId: last.leagueId,
    lastMessageSenderId: last.senderUserId,
    lastMessageSenderName: last.senderName,
    lastMessageKind: last.kind,
    ...('systemKind' in last && { lastMessageSystemKind: last.systemKind }),
    lastMessageHasAttachment: false,
    firestoreUpdatedAt: last.firestoreCreatedAt,
  });
}

/** Marks a channel's messages as read. `unreadOf` returns how many stay unread, by the index of the reader. */
export function markRead(
  draft: Draft,
  channelId: string,
  readers: readonly Person[],
  unreadOf: (place: number) => number,
): void {
  // The epoch and the count are copied from the chat, so that the read states agree with it. With
  // 5000 messages and 12 unread, `readCount` is 4988. It stops at 0 if more are to stay unread
  // than there are.
  const { leagueId, counterEpoch, messageCount, lastMessageAt } = draft.get(`chats/${channelId}`)!.fields;
  readers.forEach(({ uid }, place) =>
    draft.set(`chatReadStates/${channelId}__${uid}`, {
      schemaVersion: 2,
      leagueId: leagueId!,
      channelId,
      userId: uid,
      counterEpoch: counterEpoch!,
      readCount: Math.max(0, Number(messageCount) - unreadOf(place)),
      lastReadAt: lastMessageAt!,
      updatedAt: lastMessageAt!,
    }),
  );
}
