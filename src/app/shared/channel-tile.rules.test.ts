import type { ChatChannelType } from '../core/data/chat/chat-channel.record';
import { channelTile } from './channel-tile.rules';

it.each<[ChatChannelType, string, string]>([
  ['global', 'Geral', '#'],
  ['match', 'Ana / Bruno vs Carla / Duarte', 'VS'],
  ['division', 'Divisão 12', 'D12'],
  ['division', 'Divisão A', 'DA'],
  ['custom', 'Treino de Sábado', 'TS'],
  ['custom', 'Staff', 'ST'],
  ['custom', 'x', 'X'],
  ['custom', ' ', '?'],
])('marks a %s channel named "%s" with %s', (type, title, letters) => {
  expect(channelTile({ type, title }).letters).toBe(letters);
});

it('takes the chosen colour, and the colour of its type for any other key', () => {
  const colourWith = (avatarTemplateKey: string) =>
    channelTile({ type: 'match', title: 'VS', avatarTemplateKey, avatarUrl: '  ' });
  expect(colourWith(' emerald ')).toEqual({ letters: 'VS', colour: 'emerald', url: '' });
  expect(colourWith('neon').colour).toBe('match');
});
