import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatAttachment, ChatMessage } from '../../core/data/chat/chat-message.record';
import { messagePath } from '../../core/data/chat/chat-message.writes';
import type { ChatReadState } from '../../core/data/chat/chat-read-state.record';
import { collectionNames, documentIds } from '../../core/data/collections';
import type { StoredFields } from '../../core/data/document';
import { buildDivisionId } from '../../core/names/competition-id.rules';
import { uniqueId } from '../../core/tools/unique-id';
import { buildPlatformSupportMemberships } from '../chat/channels/channel-access.rules';
import { messageSummary } from '../chat/channels/channel-summary.rules';
import { getDivisionChannelId, normalizeChatChannel } from '../chat/channels/channel.rules';

interface Conversation {
  readonly leagueId: string;
  /** Without a division, the conversation is in the league's general channel. */
  readonly division?: number;
  readonly title: string;
  readonly subtitle: string;
  readonly readCount: number;
  readonly said: readonly (readonly [time: string, by: string, text: string, attachment?: ChatAttachment])[];
}

const conversations: readonly Conversation[] = [
  {
    leagueId: 'liga-varzino',
    title: 'Geral',
    subtitle: 'Canal geral do clube',
    readCount: 1,
    said: [
      ['09:15', 'Liga Admin', 'Bem-vindos à liga! A jornada 4 abre amanhã às 09:00.'],
      [
        '09:42',
        'Marta',
        'Partilhei o regulamento atualizado da época.',
        { name: 'regulamento-epoca-1.pdf', type: 'document' },
      ],
      ['10:03', 'Tiago Moura', 'Confirmo ainda hoje o jogo da próxima jornada.'],
    ],
  },
  {
    leagueId: 'liga-varzino',
    division: 3,
    title: 'Divisão 3',
    subtitle: 'Canal da divisão',
    readCount: 1,
    said: [
      ['11:10', 'Jogador 18', 'Hoje chego 10 minutos atrasado.'],
      ['11:13', 'Tiago Moura', 'Sem problema, fechamos o resultado na aplicação.'],
      [
        '11:40',
        'Jogador 20',
        'Deixo aqui a foto do quadro da jornada.',
        { name: 'jornada-4-divisao-3.jpg', type: 'image' },
      ],
    ],
  },
  {
    leagueId: 'liga-corvel',
    title: 'Global',
    subtitle: 'League channel',
    readCount: 0,
    said: [['08:55', 'League Admin', 'Welcome to the league! The season setup is complete.']],
  },
  {
    leagueId: 'liga-corvel',
    division: 1,
    title: 'Division 1',
    subtitle: 'Division channel',
    readCount: 0,
    said: [['09:25', 'Player 3', 'The court for round 2 is booked and confirmed.']],
  },
];

const day = '2026-05-18';
/** Differs at each start of the app, so that messages that were cached in the last run are dropped. */
const counterEpoch = uniqueId();

const chats = conversations.map(({ leagueId, division, title, subtitle, readCount, said }) => {
  const divisionId = division && buildDivisionId(`${leagueId}-season-1`, division);
  const place = divisionId
    ? ({ id: getDivisionChannelId(leagueId, divisionId), type: 'division', divisionId } as const)
    : ({ id: `${leagueId}__global`, type: 'global' } as const);
  const messages = said.map(([time, senderName, text, attachment], index): ChatMessage => {
    const createdAt = `${day}T${time}:00.000Z`;
    return {
      id: `${place.id}-${time}`,
      leagueId,
      schemaVersion: 2,
      sequence: index + 1,
      countsTowardUnread: true,
      channelLeagueIds: [leagueId],
      channel: place.type,
      channelId: place.id,
      divisionId: place.divisionId,
      senderName,
      text,
      sentAt: `${leagueId === 'liga-corvel' ? 'Today' : 'Hoje'} · ${time}`,
      createdAt,
      firestoreCreatedAt: createdAt,
      kind: 'user',
      attachment,
      read: true,
    };
  });
  const channel = normalizeChatChannel({
    ...{ ...place, leagueId, title, subtitle, status: 'active', createdAt: `${day}T09:00:00.000Z` },
    ...{ chatSchemaVersion: 2, counterEpoch, messageCount: messages.length, friendlyMatchesEnabled: !divisionId },
    ...messageSummary(messages.at(-1)),
  });
  return { channel, messages, readCount };
});

export const demoChannels = chats.map(({ channel }) => channel);

interface ChatReader {
  readonly userId: string;
  readonly divisionIds: readonly string[];
  readonly isAdmin: boolean;
}

/** Adds the messages of the demo channels, and the user's read state and access rows for all `channels`. */
export function addDemoChat(
  documents: Map<string, StoredFields>,
  channels: readonly ChatChannel[],
  reader: ChatReader,
): void {
  const { userId } = reader;
  for (const { channel, messages, readCount } of chats) {
    for (const message of messages) {
      documents.set(messagePath(message.id), { ...message, updatedAt: message.createdAt });
    }
    const readState: ChatReadState = {
      schemaVersion: 2,
      leagueId: channel.leagueId,
      channelId: channel.id,
      userId,
      counterEpoch,
      readCount,
      updatedAt: channel.createdAt,
    };
    const id = documentIds.chatReadState(channel.id, userId);
    documents.set(`${collectionNames.chatReadStates}/${id}`, { ...readState });
  }
  for (const channel of channels) {
    const row = accessTo(channel, reader);
    const id = documentIds.chatChannelMembership(channel.id, userId);
    documents.set(`${collectionNames.chatChannelMemberships}/${id}`, { ...row });
  }
}

/**
 * Builds the user's access row for a channel, as the server does otherwise. Demo channels have no manager, so `@todos`
 * is never allowed.
 */
export function accessTo(channel: ChatChannel, { userId, divisionIds, isAdmin }: ChatReader): ChatChannelMembership {
  const {
    accessMode,
    allowedDivisionIds = [],
    allowedUserIds = [],
    participantUserIds = [],
    writeMode,
  } = normalizeChatChannel(channel);
  const canRead =
    isAdmin ||
    accessMode === 'league' ||
    allowedDivisionIds.some((id) => divisionIds.includes(id)) ||
    [...allowedUserIds, ...participantUserIds].includes(userId);
  const canWrite = canRead && channel.status === 'active' && (isAdmin || writeMode !== 'admins');
  const [row] = buildPlatformSupportMemberships(userId, channel.leagueId, [channel]);
  return { ...row!, canRead, canWrite };
}
