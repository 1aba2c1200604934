import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { getAdminChatChannelAccessBadges, getAdminChatChannelAccessSummary } from './channel-access-labels.rules';
import { channelsTexts } from './channels.texts';

const divisions = [1, 2, 3].map((number) => ({ id: `d${number}`, name: `Divisão ${number}` }));
const names = ['Ana', 'Rui', 'Eva', 'Gil', 'Bia', 'Zé'];

it.each<[Partial<ChatChannel>, string, string]>([
  [{ type: 'global' }, 'Todos os utilizadores', 'Todos os utilizadores'],
  [{ type: 'match', participantNames: names }, 'Ana, Rui, Eva, Gil +2', 'Ana|Rui|Eva|Gil|+2 jogadores'],
  [{ type: 'match' }, 'Jogadores do jogo', 'Jogadores do jogo'],
  [{ accessMode: 'admins' }, 'Só admins', 'Só admins'],
  [{ accessMode: 'divisions', allowedDivisionIds: ['d2', 'former'] }, 'Divisão 2, former', 'Divisão 2|former'],
  [{ accessMode: 'players' }, 'Acesso por configurar', 'Acesso por configurar'],
  [
    { accessMode: 'custom', allowedDivisionIds: ['d1', 'd2', 'd3'], allowedPlayerNames: ['Ana'] },
    'Divisão 1, Divisão 2 +1 · Ana',
    'Divisão 1|Divisão 2|Divisão 3|Ana',
  ],
])('describes who can see %o', (fields, summary, badges) => {
  const channel = aChatChannel({ type: 'custom', participantNames: [], ...fields });
  const texts = channelsTexts['pt-PT'];
  expect(getAdminChatChannelAccessSummary(channel, divisions, texts)).toBe(summary);
  const labels = getAdminChatChannelAccessBadges(channel, divisions, texts).map(({ label }) => label);
  expect(labels.join('|')).toBe(badges);
});
