import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { openPlayer } from '../../../../testing/player';
import { requireAuth } from '../../../core/connection/accounts';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { userKeep } from '../../../core/tools/user-keep';
import { ChatService } from '../chat.service';

openWorld();

const league = 'liga-de-verao';
const channel = `${league}__division__${league}-season-1-division-1`;

let bruno: ChatService;
/** All that Ana has been shown since she came. */
let shown: readonly (readonly ChatMessage[])[];
let numbering: string;

function come(limit = 40, count = Infinity): () => void {
  const seen: ChatMessage[][] = [];
  shown = seen;
  const reads = TestBed.inject(FirebaseReadService);
  const found = (page: ChatMessage[]) => void seen.push(page);
  return reads.listenLatestMessagesForChannel(channel, limit, found, console.error, numbering, count);
}

const last = () => shown.at(-1)?.at(-1);
const texts = () => shown.at(-1)?.map(({ text }) => text);

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  bruno = (await openPlayer('bruno')).get(ChatService);
  bruno.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => bruno.getChannelById(channel));
  numbering = bruno.getChannelById(channel)?.counterEpoch ?? '';
  await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
});

beforeEach(async () => {
  userKeep.forget();
  for (const text of ['um', 'dois', 'três']) await bruno.sendChannelMessage(channel, 'Bruno Sá', text);
  const leave = come();
  await vi.waitUntil(() => last()?.text === 'três');
  leave();
  // The app starts again: no live query is open.
  TestBed.resetTestingModule();
});

const latest = () => bruno.getMessagesForChannelId(channel).at(-1)!.id;

it.each<[string, () => Promise<unknown>, Partial<ChatMessage>]>([
  ['written', () => bruno.sendChannelMessage(channel, 'Bruno Sá', 'quatro'), { text: 'quatro' }],
  ['taken back', () => bruno.deleteChannelMessage(latest()), { text: 'Mensagem removida' }],
  [
    'answered with an emoji',
    () => bruno.setMessageReaction(latest(), '🎾'),
    { reactions: [expect.objectContaining({ emoji: '🎾' })] },
  ],
])('whoever comes back sees at once what was there, and then what was %s', async (_what, change, seen) => {
  await change();
  const leave = come();
  expect(shown[0]?.at(-1)).toMatchObject({ text: 'três' });
  await expect.poll(last).toMatchObject(seen);
  leave();
});

it('leaves no gap where more was written than one answer holds', async () => {
  const leave = come(3);
  await vi.waitUntil(() => shown.at(-1)?.length === 3);
  leave();
  for (const text of ['a', 'b', 'c', 'd', 'e']) await bruno.sendChannelMessage(channel, 'Bruno Sá', text);
  const leaveAgain = come(3);
  await expect.poll(texts).toEqual(['c', 'd', 'e']);
  leaveAgain();
});

it('shows whoever has read far back what is taken back there', async () => {
  const old = latest();
  for (let count = 0; count < 40; count += 1) await bruno.sendChannelMessage(channel, 'Bruno Sá', `${count}`);
  const ana = (await openPlayer('ana')).get(ChatService);
  const oldText = () => ana.getConversation(channel).find(({ id }) => id === old)?.text;
  ana.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => ana.getChannelById(channel));
  userKeep.forget();
  ana.startRealtimeMessagesForChannel(channel);
  await vi.waitUntil(() => ana.hasMoreMessagesForChannel(channel));
  await ana.loadOlderMessagesForChannel(channel);
  expect(oldText()).toBe('três');
  await bruno.deleteChannelMessage(old);
  await expect.poll(oldText).toBe('Mensagem removida');
});

it('shows nothing of a channel that was made anew under its old id', async () => {
  const before = numbering;
  numbering = 'another';
  const leave = come();
  expect(shown).toEqual([]);
  leave();
  numbering = before;
});

it('shows nothing of messages that were still being cleared away when the channel was made anew', async () => {
  const leave = come(40, 2);
  expect(shown).toEqual([]);
  leave();
});
