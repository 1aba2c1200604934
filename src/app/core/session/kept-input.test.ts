import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { ChatService } from '../../domain/chat/chat.service';
import { MatchResultFlowService } from '../../domain/matches/match-result-flow.service';
import { waitingFiles } from '../files/waiting-files';
import { CurrentUserService } from './current-user.service';
import { keptFile } from './kept-files';
import { KeptInputService } from './kept-input';
import { keptRecords, keptTextOf } from './kept-records';

const signIn = (uid: string): void => {
  const users = TestBed.inject(CurrentUserService);
  users.setCurrentUser(
    users.profileFromFirebaseUser({ uid, email: `${uid}@clube.test`, displayName: uid, photoURL: null }),
  );
};
/** Starts the app again: only the browser's storage remains. */
function restart(uid = 'ana'): void {
  TestBed.resetTestingModule();
  signIn(uid);
}
const picture = new File(['campo'], 'campo.png', { type: 'image/png' });
const filesOfAna = () => waitingFiles.idsOf('ana');
const draftOf = (channelId: string) => TestBed.inject(ChatService).unsent.drafts.of(channelId);

beforeEach(() => {
  localStorage.clear();
  restart();
});
afterEach(async () => {
  for (const owner of ['ana', 'ana forms'])
    for (const id of await waitingFiles.idsOf(owner)) await waitingFiles.remove(owner, id);
});

it('keeps the picture of a form while the chat deletes its own', async () => {
  const chat = TestBed.inject(ChatService).unsent;
  TestBed.inject(KeptInputService).placeOf('coach clube rui').set({ photoId: 'retrato' });
  await waitingFiles.write('ana', 'retrato', picture);
  chat.drafts.change('geral', { attachment: { id: 'foto', details: { name: 'foto.png', type: 'image' } as never } });
  await chat.files.add('foto', picture);
  TestBed.tick();
  expect(await filesOfAna()).toHaveLength(2);
  chat.drafts.change('geral', { attachment: undefined });
  TestBed.tick();
  await vi.waitFor(async () => expect(await filesOfAna()).toEqual(['retrato']));
  restart();
  TestBed.inject(ChatService);
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(await filesOfAna()).toEqual(['retrato']);
});

it('ends drafts of messages, their pictures and typed results with the sign-out, as it does forms', async () => {
  const chat = TestBed.inject(ChatService).unsent;
  const inputs = TestBed.inject(KeptInputService);
  expect(inputs.has()).toBe(false);
  chat.drafts.change('geral', {
    text: 'Levo as bolas',
    attachment: { id: 'foto', details: { name: 'foto.png', type: 'image' } as never },
  });
  await chat.files.add('foto', picture);
  TestBed.inject(MatchResultFlowService).updateSetScore('jogo', 0, 6, 4);
  expect(inputs.has()).toBe(true);
  inputs.forget();
  expect([inputs.has(), draftOf('geral').text, keptTextOf('ana')]).toEqual([false, '', '']);
  await vi.waitFor(async () => expect(await filesOfAna()).toEqual([]));
});

it('takes over what an earlier release has kept', async () => {
  const draft = { text: 'Levo as bolas', mentions: [], mentionAll: false };
  localStorage.setItem('tovalo-drafts', JSON.stringify({ ana: [['geral', draft]], rui: [['geral', draft]] }));
  localStorage.setItem('tovalo-forms', JSON.stringify({ ana: { 'coach clube rui': { photoId: 'foto' } } }));
  localStorage.setItem('tovalo-sent-result ana jogo', JSON.stringify({ score: [{ teamA: 6, teamB: 4 }], id: 'jogo' }));
  await waitingFiles.write('ana forms', 'foto', picture);
  restart();
  expect(draftOf('geral').text).toBe('Levo as bolas');
  expect(TestBed.inject(MatchResultFlowService).getOverride('jogo')).toEqual({ score: [{ teamA: 6, teamB: 4 }] });
  expect(TestBed.inject(MatchResultFlowService).unsent.sent()).toEqual([]);
  expect(TestBed.inject(KeptInputService).placeOf('coach clube rui')()).toEqual({ photoId: 'foto' });
  const photo = TestBed.runInInjectionContext(() => keptFile(signal('foto')));
  TestBed.tick();
  await vi.waitFor(() => expect(photo.file()?.name).toBe('campo.png'));
  restart('rui');
  expect(draftOf('geral').text).toBe('Levo as bolas');
  expect(Object.keys(localStorage).filter((key) => /drafts|forms|result/.test(key) && !/typed/.test(key))).toEqual([]);
});

it('leaves what does not fit on a full device for the next start', () => {
  const draft = { text: 'Levo as bolas', mentions: [], mentionAll: false };
  const text = JSON.stringify({ ana: [['geral', draft]] });
  localStorage.setItem('tovalo-drafts', text);
  const { setItem } = Storage.prototype;
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    if (key.startsWith('tovalo-typed')) throw new DOMException('full', 'QuotaExceededError');
    setItem.call(this, key, value);
  });
  restart();
  expect(draftOf('geral').text).toBe('');
  full.mockRestore();
  restart();
  expect(draftOf('geral').text).toBe('Levo as bolas');
});

it('leaves on the device what another tab has just stored', () => {
  const openTab = () => TestBed.runInInjectionContext(() => keptRecords<string>('test', () => 'ana'));
  const [one, other] = [openTab(), openTab()];
  expect(other.all().size).toBe(0);
  one.put('jogo', '6-4');
  other.forgetOnDevice('jogo');
  expect(one.read('jogo')).toBe('6-4');
});
