import type { Draft } from '../documents/documents';
import { Timestamp, type Fields } from '../documents/values';
import { hoursFrom } from './calendar';
import { divisionIdOf, divisionName, type League } from './leagues';
import type { Club, Person } from './people';

type Line = readonly [sender: Person, text: string];

/** The club's one general channel, which all its leagues share. */
export function addGeneralChannel(draft: Draft, club: Club, leagues: readonly League[], lines: readonly Line[]): void {
  const leagueIds = leagues.map((league) => league.id).sort();
  addChannel(draft, leagues, lines, {
    id: `${club.id}__global`,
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
  const divisionId = divisionIdOf(league, order);
  addChannel(draft, [league], lines, {
    id: `${league.id}__division__${divisionId}`,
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

interface Channel extends Fields {
  readonly id: string;
  readonly leagueId: string;
  readonly type: string;
}

function addChannel(draft: Draft, leagues: readonly League[], lines: readonly Line[], channel: Channel): void {
  const created = leagues[0]!.started;
  const messages = lines.map(([sender, text], index) => {
    const sent = hoursFrom(draft.now, (index - lines.length) * 5);
    return {
      id: `${channel.leagueId}-${channel.type}-${channel.id}-${index + 1}`,
      schemaVersion: 2,
      leagueId: channel.leagueId,
      channelLeagueIds: leagues.map((league) => league.id).sort(),
      channel: channel.type,
      channelId: channel.id,
      sequence: index + 1,
      countsTowardUnread: true,
      notificationEvent: false,
      senderName: sender.name,
      senderUserId: sender.uid,
      text,
      sentAt: sent.toISOString(),
      createdAt: sent.toISOString(),
      kind: 'user',
      ...('divisionId' in channel && { divisionId: channel['divisionId']! }),
      reactionsByUser: {},
      read: true,
      firestoreCreatedAt: Timestamp.at(sent),
      updatedAt: Timestamp.at(sent),
    };
  });
  for (const message of messages) draft.set(`messages/${message.id}`, message);

  const last = messages.at(-1)!;
  draft.set(`chats/${channel.id}`, {
    ...channel,
    status: 'active',
    allowedUserIds: [],
    allowedPlayerNames: [],
    participantUserIds: [],
    participantNames: [],
    adminVisible: true,
    createdAt: created.toISOString(),
    updatedAt: created.toISOString(),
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
    lastMessageHasAttachment: false,
    firestoreUpdatedAt: last.firestoreCreatedAt,
  });
}
