import { setLogLevel } from 'firebase/firestore';

import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import { FirebaseDataService } from '../firebase-data.service';
import type { ChatChannel } from './chat-channel.record';
import { aChatMessage } from './chat-message.fixture';
import type { SentChatMessage } from './chat-message.writes';

openWorld();
// Firestore would log every conflict with the whole request.
setLogLevel('silent');
const channelId = 'clube-marlume__global';

interface Hooked {
  readonly data: ChatChannel;
}
const channelNow = async () => (await hook<Hooked>('GET', `documents/chats/${channelId}`)).data;

describe('message numbering', () => {
  it('numbers the simultaneous messages of two players without gaps, each in sending order', async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const channel = await channelNow();
    const before = channel.messageCount ?? 0;
    const sendAll = async (senderUserId: string, senderName: string): Promise<SentChatMessage[]> => {
      const data = (await openPlayer(senderUserId)).get(FirebaseDataService);
      const signed = { leagueId: 'liga-de-verao', channelId, senderUserId, senderName };
      return Promise.all(
        Array.from({ length: 40 }, (_, index) =>
          data.createChatMessageV2(aChatMessage({ id: `${senderUserId}-${index}`, ...signed }), channel),
        ),
      );
    };
    const [ana, bruno] = await Promise.all([sendAll('ana', 'Ana Reis'), sendAll('bruno', 'Bruno Sá')]);
    const sequences = (sent: SentChatMessage[] = []) => sent.map(({ message }) => message.sequence ?? 0);
    const inOrder = (numbers: number[]) => [...numbers].sort((a, b) => a - b);
    expect(sequences(ana)).toEqual(inOrder(sequences(ana)));
    expect(sequences(bruno)).toEqual(inOrder(sequences(bruno)));
    expect(inOrder([...sequences(ana), ...sequences(bruno)])).toEqual(
      Array.from({ length: 80 }, (_, index) => before + index + 1),
    );
    expect((await channelNow()).messageCount).toBe(before + 80);
  });
});
