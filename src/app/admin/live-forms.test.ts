import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { FirebaseDataService } from '../core/data/firebase-data.service';
import { aLeague } from '../core/data/leagues/league.fixture';
import { aClubVideo } from '../core/data/media/club-youtube-video.fixture';
import { mapTrainingCoach } from '../core/data/training/training-coach.record';
import { aTrainingGroup } from '../core/data/training/training-group.fixture';
import { FirebaseStorageService } from '../core/files/firebase-storage.service';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { ClubMediaService } from '../domain/media/club-media.service';
import { TrainingService } from '../domain/training/training.service';
import type { ClubLibraryTopic } from './broadcasts/club-library.topic';
import { videoEditorTopic } from './broadcasts/video-editor.topic';
import type { ChatSectionTopic } from './chat/chat-section.topic';
import { chatSettingsTopic } from './chat/settings/chat-settings.topic';
import { permissionsTopic } from './roles/permissions.topic';
import { rolesTexts } from './roles/roles.texts';
import { leagueDetailsTopic } from './setup/leagues/league-details.topic';
import type { LeagueRowsTopic } from './setup/leagues/league-rows.topic';
import type { StructureLeagueTopic } from './structure/structure-league.topic';
import { workingCopyTopic } from './structure/working-copy.topic';
import { classEditorTopic } from './training/classes/class-editor.topic';
import { coachEditorTopic } from './training/coaches/coach-editor.topic';
import type { TrainingSectionTopic } from './training/training-section.topic';
import { adminTrainingTexts } from './training/training-section.texts';
import { visualPresets } from './visual/branding.rules';
import { brandingTopic } from './visual/branding.topic';

const league = aLeague({ id: 'sol', name: 'Liga Sol', logoUrl: 'old.png' });

it('changes only the name or the logo of a league, because another admin may change the other one', async () => {
  const changeLeague = vi.fn();
  const uploadLeagueLogo = async () => ({ url: 'mine.png', storagePath: 'logo/mine.png' });
  TestBed.overrideProvider(FirebaseDataService, { useValue: { changeLeague } });
  TestBed.overrideProvider(FirebaseStorageService, { useValue: { uploadLeagueLogo } });
  const leagues = TestBed.inject(LeagueContextService);
  leagues.updateLeague(league);
  const rows = { availableLeagues: leagues.availableLeagues, showResult: vi.fn(), error: () => null };
  const details = TestBed.runInInjectionContext(() => leagueDetailsTopic(rows as unknown as LeagueRowsTopic));
  details.requestRenameSetupLeague(league);
  details.onRenameLeagueNameInput('Liga Lua');
  await details.confirmRenameSetupLeague();
  const setupUpdatedAt = expect.any(String);
  expect(changeLeague.mock.lastCall?.[1]).toEqual({ name: 'Liga Lua', slug: 'liga-lua', setupUpdatedAt });

  details.requestRenameSetupLeague(league);
  const files = new DataTransfer();
  files.items.add(new File(['x'], 'mine.png', { type: 'image/png' }));
  const picker = Object.assign(document.createElement('input'), { type: 'file', files: files.files });
  details.onRenameLeagueLogoFileSelected({ target: picker } as unknown as Event);
  await details.confirmRenameSetupLeague();
  const logo = { logoUrl: 'mine.png', logoStoragePath: 'logo/mine.png' };
  expect(changeLeague.mock.lastCall?.[1]).toEqual({ ...logo, setupUpdatedAt });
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

it('keeps the language that another admin has chosen when colours are saved', async () => {
  const changeLeague = vi.fn();
  TestBed.overrideProvider(FirebaseDataService, { useValue: { changeLeague } });
  const leagues = TestBed.inject(LeagueContextService);
  leagues.setAvailableLeagues([league]);
  const branding = TestBed.runInInjectionContext(brandingTopic);
  const { colors } = visualPresets[3];
  branding.applyVisualPreset(visualPresets[3]);
  leagues.updateLeague({ ...league, defaultLanguage: 'en-GB' });
  await branding.saveLeagueBranding();
  expect(changeLeague.mock.lastCall?.[1]).toEqual({ defaultLanguage: 'en-GB', colors });
});

it('keeps unsaved permissions when another admin saves others', () => {
  const settings = signal({ sections: { matches: true, audit: true }, actions: {}, updatedAt: 'first' });
  const access = { settings, role: () => 'super_admin', loadSettings: async () => settings() };
  TestBed.overrideProvider(GlobalAdminAccessService, { useValue: access });
  const permissions = TestBed.runInInjectionContext(() => permissionsTopic(signal(rolesTexts['pt-PT'])));
  permissions.toggleLeagueAdminPermission('audit');
  settings.set({ sections: { matches: false, audit: true }, actions: {}, updatedAt: 'second' });
  expect(permissions.draft().sections).toMatchObject({ matches: false, audit: false });
  expect(permissions.hasEdits()).toBe(true);
});

it('shows the rules of another admin next to unsaved ones', () => {
  const selectedLeague = signal(league);
  const open = {
    selectedLeague,
    activeSeason: () => undefined,
    activeDivisions: () => [],
    takesRulesAtOnce: () => false,
    takesCalendarAtOnce: () => false,
  };
  const copy = TestBed.runInInjectionContext(() => workingCopyTopic(open as unknown as StructureLeagueTopic, String));
  const { tieBreakEnabled } = copy.currentStructureSettings();
  copy.toggleSwitch('tieBreakEnabled');
  selectedLeague.set({ ...league, structureSettings: { ...league.structureSettings, setsPerMatch: 5 } });
  expect(copy.currentStructureSettings()).toMatchObject({ setsPerMatch: 5, tieBreakEnabled: !tieBreakEnabled });
  copy.toggleSwitch('tieBreakEnabled');
  expect(copy.hasStructureChanges()).toBe(false);
});

describe('a form that was opened before another admin changed the same record', () => {
  it('keeps the new time of a class and the new hours of a coach', async () => {
    const [saveGroup, saveCoach] = [vi.fn().mockRejectedValueOnce('lost'), vi.fn().mockResolvedValue({})];
    TestBed.overrideProvider(TrainingService, { useValue: { saveGroup, saveCoach } });
    const group = signal(aTrainingGroup());
    const hours = (startTime: string) => [{ id: `1-${startTime}`, weekday: 1, startTime, endTime: '21:00' }];
    const coachWith = (startTime: string) =>
      mapTrainingCoach('rui', { clubId: 'clube', name: 'Rui', availability: hours(startTime) })!;
    const coach = signal(coachWith('18:00'));
    const section = {
      clubId: () => 'clube',
      userId: () => 'olga',
      texts: () => adminTrainingTexts['pt-PT'],
      errorMessage: String,
      showResult: vi.fn(),
      getGroup: group,
      coaches: () => [coach()],
      activeCoaches: () => [coach()],
      refuseOvertaken: async (form: { isAnyOvertaken: () => boolean }) => expect(form.isAnyOvertaken()).toBe(false),
    } as unknown as TrainingSectionTopic;
    const [classes, coaches] = TestBed.runInInjectionContext(() => [
      classEditorTopic(section),
      coachEditorTopic(section),
    ]);

    classes.editGroup(group());
    const weeklySlots = [{ id: 'sexta', weekday: 5 as const, startTime: '20:00' }];
    group.update((stored) => ({ ...stored, weeklySlots }));
    classes.change({ capacity: 6 });
    await classes.saveGroup();
    expect(saveGroup.mock.lastCall?.[0]).toMatchObject({ capacity: 6, weeklySlots, edited: ['capacity'] });
    // The first attempt was stored, although its response was lost. Now the admin wants the old capacity again.
    group.update((stored) => ({ ...stored, capacity: 6 }));
    classes.change({ capacity: 1 });
    await classes.saveGroup();
    expect(saveGroup.mock.lastCall?.[0]).toMatchObject({ capacity: 1, weeklySlots });

    coaches.editCoach(coach());
    coach.set(coachWith('17:00'));
    coaches.edit({ description: 'Tática' });
    await coaches.saveCoach();
    expect(saveCoach.mock.lastCall?.[0]).toMatchObject({
      description: 'Tática',
      availability: [{ startTime: '17:00' }],
    });

    coaches.editCoach(coach());
    coaches.painting.toggleAvailabilityCell(5, '20:00');
    expect(coaches.painting.isAvailabilityCellSelected(5, '20:00')).toBe(true);
    await coaches.saveCoach();
    expect(saveCoach.mock.lastCall?.[0]).toMatchObject({ name: 'Rui', availability: [{ weekday: 1 }, { weekday: 5 }] });
  });

  it('does not withdraw a video that was published meanwhile', async () => {
    const saveVideo = vi.fn();
    TestBed.overrideProvider(ClubMediaService, { useValue: { saveVideo } });
    const draft = aClubVideo({ visibility: 'draft' });
    const library = {
      clubId: () => 'clube',
      allVideos: () => [aClubVideo()],
      texts: () => ({}),
      showError: vi.fn(),
      showResult: vi.fn(),
    } as unknown as ClubLibraryTopic;
    const editor = TestBed.runInInjectionContext(() => videoEditorTopic(library));
    editor.openVideoEditor(draft);
    editor.updateEditorFeatured({ target: { checked: true } } as unknown as Event);
    await editor.saveVideo();
    expect(saveVideo.mock.lastCall?.[0]).toMatchObject({ visibility: 'published', featured: true });
  });
});
