import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { mapFriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { homeTexts } from '../../../i18n/home.texts';
import { homePageTexts } from '../home-cards.texts';
import { findOpenGames } from './open-games.rules';
import { OpenGamesModalComponent } from './open-games-modal.component';
import { openGamesTopic } from './open-games.topic';

it('says that the open games of one league are missing, also below those of another', async () => {
  const now = new Date(2030, 4, 4, 9);
  vi.useFakeTimers({ now, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const match = mapFriendlyMatch('f', {
    leagueId: 'liga',
    creatorUserId: 'ana',
    startsAt: new Date(2030, 4, 4, 19).toISOString(),
    capacity: 4,
    level: 'm3',
    status: 'open',
    participants: [{ userId: 'ana', displayName: 'Ana' }],
    publications: [{ channelId: 'geral', channelTitle: 'Geral', messageId: 'm' }],
  })!;
  const entries = signal(findOpenGames([match], ['geral'], now.getTime()));
  const games = TestBed.runInInjectionContext(() => openGamesTopic(entries));
  games.openOpenGamesModal();

  const modal = TestBed.createComponent(OpenGamesModalComponent);
  const activities = { areOpenGamesRead: () => false, whyOpenGamesNotLoaded: () => 'O servidor está ocupado.' };
  modal.componentRef.setInput('games', games);
  modal.componentRef.setInput('activities', activities);
  modal.componentRef.setInput('words', { language: 'pt-PT', shared: homeTexts['pt-PT'], page: homePageTexts['pt-PT'] });
  await modal.whenStable();
  const told = (): string => (modal.nativeElement as HTMLElement).textContent;
  expect(told()).toContain('1/4');
  expect(told()).toContain('O servidor está ocupado.');
  entries.set([]);
  await modal.whenStable();
  expect(told()).toContain('O servidor está ocupado.');
  expect(told()).not.toContain(homePageTexts['pt-PT'].noOpenGames);
});
