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
  TestBed.inject(KeptInputService).inputNamed('coach clube rui').set({ photoId: 'retrato' });
  await waitingFiles.write('ana', 'retrato', picture);
  chat.drafts.change('geral', { attachment: { id: 'foto', details: { name: 'foto.png', type: 'image' } as never } });
  await chat.files.add('foto', picture);
  TestBed.tick();
  expect(await filesOfAna()).toHaveLength(2);
  chat.drafts.change('geral', { attachment: undefined });
  TestBed.tick();
  await vi.waitFor(async () => expect(await filesOfAna()).toEqual(['retrato']), 5000);
  restart();
  TestBed.inject(ChatService);
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(await filesOfAna()).toEqual(['retrato']);
});

it('ends drafts of messages, their pictures and typed results with the sign-out, as it does forms', async () => {
  const chat = TestBed.inject(ChatService).unsent;
  const inputs = TestBed.inject(KeptInputService);
  expect(inputs.names()).toEqual([]);
  chat.drafts.change('geral', {
    text: 'Levo as bolas',
    attachment: { id: 'foto', details: { name: 'foto.png', type: 'image' } as never },
  });
  await chat.files.add('foto', picture);
  TestBed.inject(MatchResultFlowService).updateSetScore('jogo', 0, 6, 4);
  expect(inputs.names()).toHaveLength(2);
  inputs.forget();
  expect([inputs.names(), draftOf('geral').text, keptTextOf('ana')]).toEqual([[], '', '']);
  await vi.waitFor(async () => expect(await filesOfAna()).toEqual([]));
});

it('takes over what an earlier release has kept, also if one of its tabs then deletes its files', async () => {
  const draft = { text: 'Levo as bolas', mentions: [], mentionAll: false };
  const attachment = { id: 'bolas', details: { name: 'bolas.png', type: 'image' } };
  const coach = { id: '1', before: { photoId: '' }, after: { photoId: 'retrato' }, seen: { photoId: '' } };
  const drafts = { ana: [['geral', { ...draft, attachment }]], rui: [['geral', draft]] };
  localStorage.setItem('tovalo-drafts', JSON.stringify(drafts));
  localStorage.setItem('tovalo-forms', JSON.stringify({ ana: { 'coach clube rui': coach } }));
  localStorage.setItem('tovalo-unfinished-league:clube--liga-sol', 'Rui;;rui@x.test');
  localStorage.setItem('tovalo-sent-result ana jogo', JSON.stringify({ score: [{ teamA: 6, teamB: 4 }], id: 'jogo' }));
  await waitingFiles.write('ana', 'bolas', picture);
  await waitingFiles.write('ana forms', 'retrato', picture);
  restart();
  expect(draftOf('geral').text).toBe('Levo as bolas');
  expect(TestBed.inject(MatchResultFlowService).getOverride('jogo')).toEqual({ score: [{ teamA: 6, teamB: 4 }] });
  expect(TestBed.inject(MatchResultFlowService).unsent.sent()).toEqual([]);
  await vi.waitFor(async () => expect(await filesOfAna()).toHaveLength(3));
  await waitingFiles.remove('ana', 'bolas');
  await waitingFiles.remove('ana forms', 'retrato');

  restart();
  const form = TestBed.inject(KeptInputService).inputNamed('coach clube rui')() as typeof coach;
  const photo = TestBed.runInInjectionContext(() => keptFile(signal(form.after.photoId)));
  const { files } = TestBed.inject(ChatService).unsent;
  TestBed.tick();
  await vi.waitFor(() => expect(photo.file()?.name).toBe('campo.png'));
  await vi.waitFor(() => expect(files.of(draftOf('geral').attachment?.id ?? '')?.file.name).toBe('campo.png'));
  restart('rui');
  expect(draftOf('geral').text).toBe('Levo as bolas');
  expect(
    Object.keys(localStorage).filter((key) => /drafts|forms|result|unfinished/.test(key) && !/typed/.test(key)),
  ).toEqual([]);
});

it('keeps both texts if a tab of an earlier release has another draft for the same conversation', () => {
  const written = (text: string) => ({ text, mentions: [], mentionAll: false });
  TestBed.inject(ChatService).unsent.drafts.change('geral', written('E a água'));
  localStorage.setItem('tovalo-drafts', JSON.stringify({ ana: [['geral', written('Levo as bolas')]] }));
  restart();
  expect(draftOf('geral').text).toBe('Levo as bolas\nE a água');
  restart();
  expect(draftOf('geral').text).toBe('Levo as bolas\nE a água');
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

it('deletes no picture of another tab whose record it hears of later', async () => {
  await waitingFiles.write('ana', 'foto', picture);
  TestBed.inject(ChatService);
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve, 500));
  localStorage.setItem('tovalo-typed ana coach clube rui', JSON.stringify({ photoId: 'foto' }));
  await new Promise((resolve) => setTimeout(resolve, 2500));
  expect(await filesOfAna()).toEqual(['foto']);
});

it('forgets at the sign-out what another tab has stored while this one was suspended', () => {
  const inputs = TestBed.inject(KeptInputService);
  expect(inputs.names()).toEqual([]);
  localStorage.setItem('tovalo-typed ana message geral', JSON.stringify({ text: 'Levo as bolas' }));
  localStorage.setItem('tovalo-typed rui message geral', JSON.stringify({ text: 'Levo eu' }));
  expect(inputs.names()).toEqual(['message geral']);
  inputs.forget();
  expect([keptTextOf('ana'), keptTextOf('rui')]).toEqual(['', expect.stringContaining('Levo eu')]);
});

it('follows the storage with as many listeners after several changes of user', () => {
  const calls = (name: 'addEventListener' | 'removeEventListener') => {
    const spy = vi.spyOn(window, name);
    return () => spy.mock.calls.filter(([type]) => type === 'storage').length;
  };
  const [added, removed] = [calls('addEventListener'), calls('removeEventListener')];
  const listenersFor = (uid: string): number => {
    signIn(uid);
    TestBed.inject(ChatService).messages();
    TestBed.tick();
    return added() - removed();
  };
  const atFirst = listenersFor('ana');
  expect(atFirst).toBeGreaterThan(0);
  expect(['rui', 'ana', 'rui'].map(listenersFor)).toEqual([atFirst, atFirst, atFirst]);
});

it('leaves on the device what another tab has just stored', () => {
  const openTab = () => TestBed.runInInjectionContext(() => keptRecords<string>('test', () => 'ana'));
  const [one, other] = [openTab(), openTab()];
  expect(other.all().size).toBe(0);
  one.put('jogo', '6-4');
  other.forgetOnDevice('jogo');
  expect(one.read('jogo')).toBe('6-4');
});
