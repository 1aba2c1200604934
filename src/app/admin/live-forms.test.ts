import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { FirebaseDataService } from '../core/data/firebase-data.service';
import { aLeague } from '../core/data/leagues/league.fixture';
import { LeagueContextService } from '../core/selection/league-context.service';
import type { ChatSectionTopic } from './chat/chat-section.topic';
import { chatSettingsTopic } from './chat/settings/chat-settings.topic';
import { leagueDetailsTopic } from './setup/leagues/league-details.topic';
import type { LeagueRowsTopic } from './setup/leagues/league-rows.topic';
import type { StructureLeagueTopic } from './structure/structure-league.topic';
import { workingCopyTopic } from './structure/working-copy.topic';

const league = aLeague({ id: 'sol', name: 'Liga Sol', logoUrl: 'old.png' });

it('keeps the new logo of another admin when a league is renamed', async () => {
  const changeLeague = vi.fn();
  TestBed.overrideProvider(FirebaseDataService, { useValue: { changeLeague } });
  const leagues = TestBed.inject(LeagueContextService);
  leagues.updateLeague(league);
  const rows = { availableLeagues: leagues.availableLeagues, tell: vi.fn(), error: () => null };
  const details = TestBed.runInInjectionContext(() => leagueDetailsTopic(rows as unknown as LeagueRowsTopic));
  details.requestRenameSetupLeague(league);
  details.onRenameLeagueNameInput('Liga Lua');
  leagues.updateLeague({ ...league, logoUrl: 'new.png' });
  await details.confirmRenameSetupLeague();
  expect(changeLeague.mock.lastCall?.[1]).toMatchObject({ name: 'Liga Lua', logoUrl: 'new.png' });
});

it('keeps unsaved chat settings when another admin saves others', () => {
  const selectedLeague = signal(league);
  const section = { selectedLeague, language: () => 'pt-PT', clearAdminChatFeedback: vi.fn() };
  const chat = TestBed.runInInjectionContext(() => chatSettingsTopic(section as unknown as ChatSectionTopic));
  const { customEmojis } = chat.settings();
  chat.change({ imageMaxSizeMb: 7 });
  chat.typeEmoji('🎾');
  selectedLeague.set({ ...league, chatSettings: { ...league.chatSettings, customEmojis: [...customEmojis, '🏆'] } });
  expect(chat.settings()).toMatchObject({ imageMaxSizeMb: 7, customEmojis: [...customEmojis, '🏆'] });
  expect([chat.emojiText(), chat.hasChanges()]).toEqual(['🎾', true]);
  selectedLeague.set(aLeague({ id: 'lua' }));
  expect([chat.settings().imageMaxSizeMb, chat.emojiText()]).toEqual([5, '']);
});

it('shows the rules of another admin once the user has undone their own changes', () => {
  const selectedLeague = signal(league);
  const open = {
    selectedLeague,
    activeSeason: () => undefined,
    activeDivisions: () => [],
    takesRulesAtOnce: () => false,
  };
  const copy = TestBed.runInInjectionContext(() => workingCopyTopic(open as unknown as StructureLeagueTopic, String));
  const shownSets = () => {
    TestBed.tick();
    return copy.currentStructureSettings().setsPerMatch;
  };
  const before = shownSets();
  copy.toggleSwitch('tieBreakEnabled');
  selectedLeague.set({ ...league, structureSettings: { ...league.structureSettings, setsPerMatch: 5 } });
  expect([before, shownSets()]).toEqual([3, 3]);
  copy.toggleSwitch('tieBreakEnabled');
  expect(shownSets()).toBe(5);
});
