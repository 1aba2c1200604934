import { TestBed } from '@angular/core/testing';

import { ChatService } from '../../domain/chat/chat.service';
import { MatchResultFlowService } from '../../domain/matches/match-result-flow.service';
import { waitingFiles } from '../files/waiting-files';
import { CurrentUserService } from './current-user.service';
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
  for (const id of await filesOfAna()) await waitingFiles.remove('ana', id);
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
