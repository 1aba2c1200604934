import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../../testing/backend-hooks';
import { openWorld } from '../../../../testing/open-world';
import { openPlayer } from '../../../../testing/player';
import { requireAuth } from '../../../core/connection/accounts';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { lastAnswers } from '../../../core/data/last-answers';
import { ChatService } from '../chat.service';

openWorld();

const league = 'liga-de-verao';
const channel = `${league}__division__${league}-season-1-division-1`;

let bruno: ChatService;
/** Each list of messages that Ana has seen since she opened the channel. */
let shown: readonly (readonly ChatMessage[])[];
let numbering: string;

function openChannel(limit = 40, count = Infinity): () => void {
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
  const player = await openPlayer('bruno');
  const reads = player.get(FirebaseReadService);
  const listen = reads.listenLatestMessagesForChannel;
  // Both players share the cache of this browser. Only Ana may use it.
  vi.spyOn(reads, 'listenLatestMessagesForChannel').mockImplementation((id, limit, found, failed) =>
    listen(id, limit, found, failed),
  );
  bruno = player.get(ChatService);
  bruno.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => bruno.getChannelById(channel));
  bruno.startRealtimeMessagesForChannel(channel);
  numbering = bruno.getChannelById(channel)?.counterEpoch ?? '';
  await signInWithEmailAndPassword(requireAuth(), 'ana@clube.test', 'Padel2026');
});

beforeEach(async () => {
  lastAnswers.forget();
  lastAnswers.cacheFor('ana');
  for (const text of ['um', 'dois', 'três']) await bruno.sendChannelMessage(channel, 'Bruno Sá', text);
  const close = openChannel();
  await vi.waitUntil(() => last()?.text === 'três');
  close();
  // Restart the app, which closes all live queries.
  TestBed.resetTestingModule();
});

const latest = () => bruno.getMessagesForChannelId(channel).at(-1)!.id;

it.each<[string, () => Promise<unknown>, Partial<ChatMessage>]>([
  ['sent', () => bruno.sendChannelMessage(channel, 'Bruno Sá', 'quatro'), { text: 'quatro' }],
  ['removed', () => bruno.deleteChannelMessage(latest()), { text: 'Mensagem removida' }],
  [
    'given a reaction',
    () => bruno.setMessageReaction(latest(), '🎾'),
    { reactions: [expect.objectContaining({ emoji: '🎾' })] },
  ],
])('shows the cached messages at once, and then a message that was %s in the meantime', async (_what, change, seen) => {
  await change();
  const close = openChannel();
  expect(shown[0]?.at(-1)).toMatchObject({ text: 'três' });
  await expect.poll(last).toMatchObject(seen);
  close();
});

it('leaves no gap if there are more new messages than a page has', async () => {
  const close = openChannel(3);
  await vi.waitUntil(() => shown.at(-1)?.length === 3);
  close();
  for (const text of ['a', 'b', 'c', 'd', 'e']) await bruno.sendChannelMessage(channel, 'Bruno Sá', text);
  const closeAgain = openChannel(3);
  await expect.poll(texts).toEqual(['c', 'd', 'e']);
  closeAgain();
});

it('shows the removal of an old message that was loaded with an earlier page', async () => {
  const old = latest();
  for (let count = 0; count < 40; count += 1) await bruno.sendChannelMessage(channel, 'Bruno Sá', `${count}`);
  const ana = (await openPlayer('ana')).get(ChatService);
  const oldText = () => ana.getConversation(channel).find(({ id }) => id === old)?.text;
  ana.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => ana.getChannelById(channel));
  lastAnswers.forget();
  ana.startRealtimeMessagesForChannel(channel);
  await vi.waitUntil(() => ana.hasMoreMessagesForChannel(channel));
  await ana.loadOlderMessagesForChannel(channel);
  expect(oldText()).toBe('três');
  await bruno.deleteChannelMessage(old);
  await expect.poll(oldText).toBe('Mensagem removida');
});

it('ignores the cached messages of a deleted channel with the same id', async () => {
  const before = numbering;
  numbering = 'another';
  const close = openChannel();
  expect(shown).toEqual([]);
  close();
  numbering = before;
});

it('ignores cached messages whose numbers are higher than the count of the channel', async () => {
  const close = openChannel(40, 2);
  expect(shown).toEqual([]);
  close();
});
