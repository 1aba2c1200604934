import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { getDivisionChannelId, normalizeChatChannel } from './channels/channel.rules';

const day = '2026-05-18';

const generalChannel = (leagueId: string, title: string, subtitle: string): ChatChannel =>
  demoChannel({ id: `${leagueId}__global`, leagueId, type: 'global', title, subtitle });

const divisionChannel = (leagueId: string, divisionId: string, title: string, subtitle: string): ChatChannel =>
  demoChannel({
    id: getDivisionChannelId(leagueId, divisionId),
    leagueId,
    type: 'division',
    title,
    subtitle,
    divisionId,
  });

function demoChannel(fields: Omit<ChatChannel, 'status' | 'createdAt'>): ChatChannel {
  return normalizeChatChannel({ ...fields, status: 'active', createdAt: `${day}T09:00:00.000Z` });
}

const varzinoGeneral = generalChannel('liga-varzino', 'Geral', 'Canal geral do clube');
const varzinoDivision = divisionChannel(
  'liga-varzino',
  'liga-varzino-season-1-division-3',
  'Divisão 3',
  'Canal da divisão',
);
const corvelGeneral = generalChannel('liga-corvel', 'Global', 'League channel');
const corvelDivision = divisionChannel(
  'liga-corvel',
  'liga-corvel-season-1-division-1',
  'Division 1',
  'Division channel',
);

export const demoChannels: readonly ChatChannel[] = [varzinoGeneral, varzinoDivision, corvelGeneral, corvelDivision];

type Content = Pick<ChatMessage, 'senderName' | 'text' | 'read'> & Pick<Partial<ChatMessage>, 'attachment'>;

const demoMessage = (channel: ChatChannel, time: string, content: Content): ChatMessage => ({
  id: `${channel.id}-${time}`,
  leagueId: channel.leagueId,
  channel: channel.type,
  channelId: channel.id,
  divisionId: channel.divisionId,
  sentAt: `${channel.leagueId === 'liga-corvel' ? 'Today' : 'Hoje'} · ${time}`,
  createdAt: `${day}T${time}:00.000Z`,
  kind: 'user',
  ...content,
});

export const demoMessages: readonly ChatMessage[] = [
  demoMessage(varzinoGeneral, '09:15', {
    senderName: 'Liga Admin',
    text: 'Bem-vindos à liga! A jornada 4 abre amanhã às 09:00.',
    read: false,
  }),
  demoMessage(varzinoGeneral, '09:42', {
    senderName: 'Marta',
    text: 'Partilhei o regulamento atualizado da época.',
    attachment: { name: 'regulamento-epoca-1.pdf', type: 'document' },
    read: false,
  }),
  demoMessage(varzinoGeneral, '10:03', {
    senderName: 'Tiago Moura',
    text: 'Confirmo ainda hoje o jogo da próxima jornada.',
    read: true,
  }),
  demoMessage(varzinoDivision, '11:10', {
    senderName: 'Jogador 18',
    text: 'Hoje chego 10 minutos atrasado.',
    read: false,
  }),
  demoMessage(varzinoDivision, '11:13', {
    senderName: 'Tiago Moura',
    text: 'Sem problema, fechamos o resultado na aplicação.',
    read: true,
  }),
  demoMessage(varzinoDivision, '11:40', {
    senderName: 'Jogador 20',
    text: 'Deixo aqui a foto do quadro da jornada.',
    attachment: { name: 'jornada-4-divisao-3.jpg', type: 'image' },
    read: false,
  }),
  demoMessage(corvelGeneral, '08:55', {
    senderName: 'League Admin',
    text: 'Welcome to the league! The season setup is complete.',
    read: false,
  }),
  demoMessage(corvelDivision, '09:25', {
    senderName: 'Player 3',
    text: 'The court for round 2 is booked and confirmed.',
    read: false,
  }),
];
