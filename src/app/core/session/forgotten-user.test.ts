import { TestBed } from '@angular/core/testing';

import { openWorld } from '../../../testing/open-world';
import { lastAnswers } from '../data/last-answers';
import { userCache } from '../tools/user-cache';
import { CurrentUserService } from './current-user.service';
import { KeptInputService } from './kept-input';
import { keptTextOf } from './kept-records';

openWorld();

const conversationIn = (clubId: string) => `messages/${clubId}__global a`;
const remembers = () => ({
  conversations: ['marlume', 'selvane'].filter((clubId) => lastAnswers.latest(conversationIn(clubId))),
  look: userCache.read('home of marlume') !== undefined,
  writing: keptTextOf('ana').includes('Traz bolas'),
});

it.each<[string, () => void, string[]]>([
  ['all cached data', () => TestBed.inject(CurrentUserService).clearCurrentUser(), []],
  ['the cached data of a club', () => lastAnswers.forgetAbout('marlume'), ['selvane']],
])('removes %s but keeps unsent text', (_what, leave, left) => {
  const users = TestBed.inject(CurrentUserService);
  users.setCurrentUser(
    users.profileFromFirebaseUser({ uid: 'ana', email: 'ana@clube.test', displayName: 'Ana Reis', photoURL: null }),
  );
  lastAnswers.cacheFor('ana');
  for (const clubId of ['marlume', 'selvane']) lastAnswers.write(conversationIn(clubId), []);
  userCache.write('home of marlume', { cards: [] });
  TestBed.inject(KeptInputService).inputNamed('message a').set('Traz bolas');
  expect(remembers()).toEqual({ conversations: ['marlume', 'selvane'], look: true, writing: true });
  leave();
  expect(remembers()).toEqual({ conversations: left, look: false, writing: true });
});
