import { mapChatChannel } from '../../../core/data/chat/chat-channel.record';
import { chatTexts } from '../texts/chat.texts';
import { getChannelInfoParticipants } from './channel-labels.rules';

it.each([
  [
    'accounts, then cards, then whole divisions',
    {
      allowedUserIds: ['ana'],
      allowedPlayerIds: ['card'],
      allowedPlayerNames: ['Ana', 'Rui'],
      allowedDivisionIds: ['2'],
    },
    ['Ana ana', 'Rui ', 'Divisão 2 '],
  ],
  ['names without an id for each', { allowedUserIds: ['ana'], allowedPlayerNames: ['Rui', 'Ana'] }, ['Rui ', 'Ana ']],
  ['a group without a list', {}, ['Participantes configurados pelo admin ']],
  [
    'a match, with a player who is listed twice',
    { type: 'match', participantNames: ['Zé', 'Eva'], participantUserIds: ['ze', 'eva'], allowedPlayerNames: ['ze'] },
    ['Zé ze', 'Eva eva'],
  ],
])('the participants of a channel: %s', (_, stored, people) => {
  const channel = mapChatChannel('c', { type: 'custom', ...stored });
  const listed = getChannelInfoParticipants(channel, chatTexts['pt-PT'], (id) => `Divisão ${id}`);
  expect(listed.map(({ name, userId }) => `${name} ${userId}`)).toEqual(people);
});
