import { TestBed } from '@angular/core/testing';

import { openWorld } from '../../../testing/open-world';
import { keptConversations } from '../data/chat/kept-conversations';
import { lastAnswers } from '../data/last-answers';
import { keptForUser } from '../tools/kept-for-user';
import { userKeep } from '../tools/user-keep';
import { CurrentUserService } from './current-user.service';

openWorld();

const written = keptForUser('tovalo-test-writing', '');
const remembers = () => ({
  conversation: keptConversations.read('geral', 'a') !== undefined,
  look: userKeep.read('home') !== undefined,
  writing: written.of('ana'),
});

it.each<[string, () => void]>([
  ['the user signs out', () => TestBed.inject(CurrentUserService).clearCurrentUser()],
  ['the club is closed', () => lastAnswers.forget()],
])('removes cached data but keeps unsent text when %s', (_what, leave) => {
  const users = TestBed.inject(CurrentUserService);
  users.setCurrentUser(
    users.profileFromFirebaseUser({ uid: 'ana', email: 'ana@clube.test', displayName: 'Ana Reis', photoURL: null }),
  );
  keptConversations.keep('geral', 'a', [{ id: 'm', fields: { text: 'Olá' } }]);
  userKeep.keep('home', { cards: [] });
  written.keep('ana', 'Traz bolas');
  expect(remembers()).toEqual({ conversation: true, look: true, writing: 'Traz bolas' });
  leave();
  expect(remembers()).toEqual({ conversation: false, look: false, writing: 'Traz bolas' });
});
