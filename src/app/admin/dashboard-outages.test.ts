import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../testing/backend-hooks';
import { openLeague } from '../../testing/opened-league';
import { allTroubles, numberOf, outagesOfThisDevice, type Submission } from '../../testing/outages';
import { openWorld } from '../../testing/open-world';
import { FirebaseDataService } from '../core/data/firebase-data.service';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { aPicture } from '../core/files/picture.fixture';
import { slugOf } from '../core/names/text-keys';
import { ClubContextService } from '../core/selection/club-context.service';
import { ChatService } from '../domain/chat/chat.service';
import { TrainingService } from '../domain/training/training.service';
import { DialogsService } from '../shared/dialogs.service';
import { leagueRostersTopic } from './chat/channels/league-rosters.topic';
import { chatSectionTopic } from './chat/chat-section.topic';
import { channelAvatarTopic } from './chat/detail/channel-avatar.topic';
import { channelDetailTopic } from './chat/detail/channel-detail.topic';
import { channelEditTopic } from './chat/detail/channel-edit.topic';
import { channelCreationTopic } from './chat/form/channel-creation.topic';
import { moderationTopic } from './chat/moderation/moderation.topic';
import { chatSettingsTopic } from './chat/settings/chat-settings.topic';
import { videoChannelFormTopic } from './broadcasts/video-channel-form.topic';
import { videoEditorTopic } from './broadcasts/video-editor.topic';
import { videoLibraryTopic } from './broadcasts/video-library.topic';
import { clubLibraryTopic } from './broadcasts/club-library.topic';
import { clubDetailsTopic } from './admin-dashboard/club-details.topic';
import { clubIdentity } from './admin-dashboard/club-identity.rules';
import { accountAccessTopic } from './players/detail/account-access.topic';
import { joinRequestsTopic } from './players/requests/join-requests.topic';
import { openPlayersSection } from './players/players-section.fixture';
import { leagueDeletionTopic } from './setup/leagues/league-deletion.topic';
import { leagueDetailsTopic } from './setup/leagues/league-details.topic';
import { leagueRowsTopic } from './setup/leagues/league-rows.topic';
import { seasonResetTopic } from './setup/season/season-reset.topic';
import { wizardTopic } from './setup/wizard/wizard.topic';
import { structureLeagueTopic } from './structure/structure-league.topic';
import { structureSaveTopic } from './structure/structure-save.topic';
import { structureTexts } from './structure/structure.texts';
import { workingCopyTopic } from './structure/working-copy.topic';
import { leagueAdminsTopic } from './roles/league-admins.topic';
import { permissionsTopic } from './roles/permissions.topic';
import { rolesTexts } from './roles/roles.texts';
import { automaticClassesTopic } from './training/classes/automatic-classes.topic';
import { classEditorTopic } from './training/classes/class-editor.topic';
import { enrolmentTopic } from './training/classes/enrolment.topic';
import { coachEditorTopic } from './training/coaches/coach-editor.topic';
import { unavailabilityTopic } from './training/coaches/unavailability.topic';
import { requestsTopic } from './training/requests/requests.topic';
import { trainingSectionTopic } from './training/training-section.topic';
import { brandingTopic } from './visual/branding.topic';

openWorld();

const leagueId = 'liga-de-verao';
const clubId = 'clube-marlume';

interface Stored {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}
const collection = (path: string) => hook<Stored[]>('GET', `collections/${path}`);
/** The records of a collection whose `field` has this value. */
const withValue = async (path: string, field: string, value: unknown) =>
  (await collection(path)).filter(({ data }) => data[field] === value);

/** An input event with a selected picture. */
async function chosenPicture(): Promise<Event> {
  const files = new DataTransfer();
  files.items.add(await aPicture(40, 40, 'image/png'));
  const target = Object.assign(document.createElement('input'), { type: 'file', files: files.files });
  return { target } as unknown as Event;
}

const soon = { timeout: 15_000 };
async function openDashboard() {
  await hook('POST', 'reset', { seed: 'clube' });
  await openLeague(leagueId);
  const clubs = await TestBed.inject(FirebaseReadService).getAccessibleClubAccounts('olga');
  TestBed.inject(ClubContextService).setAvailableClubs(clubs);
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  const [chat, training] = [TestBed.inject(ChatService), TestBed.inject(TrainingService)];

  const dashboard = TestBed.runInInjectionContext(() => {
    const channels = chatSectionTopic();
    const rosters = leagueRostersTopic(channels);
    const details = channelDetailTopic(channels, rosters);
    const lessons = trainingSectionTopic();
    const texts = signal(rolesTexts['pt-PT']);
    const leagues = leagueRowsTopic(() => undefined);
    const identity = () => clubIdentity(TestBed.inject(ClubContextService).selectedClub(), null);
    const running = structureLeagueTopic();
    const rules = workingCopyTopic(running, String);
    const videos = clubLibraryTopic();
    return {
      channels,
      details,
      creation: channelCreationTopic(channels, rosters),
      editor: channelEditTopic(channels, rosters, channelAvatarTopic(channels, details.shown)),
      settings: chatSettingsTopic(channels),
      moderation: moderationTopic(channels),
      lessons,
      coaches: coachEditorTopic(lessons),
      daysOff: unavailabilityTopic(lessons),
      classes: classEditorTopic(lessons),
      automatic: automaticClassesTopic(lessons),
      enrolment: enrolmentTopic(lessons),
      waiting: requestsTopic(lessons),
      permissions: permissionsTopic(texts),
      admins: leagueAdminsTopic(texts),
      branding: brandingTopic(),
      leagues,
      naming: leagueDetailsTopic(leagues),
      deletion: leagueDeletionTopic(leagues, () => undefined),
      reset: seasonResetTopic(leagues),
      wizard: wizardTopic(leagues.availableLeagues),
      clubDetails: clubDetailsTopic(identity, leagues.availableLeagues, () => true),
      rules,
      saving: structureSaveTopic(running, rules, signal(structureTexts['pt-PT'])),
      videos,
      videoChannel: videoChannelFormTopic(videos),
      video: videoEditorTopic(videos),
      library: videoLibraryTopic(videos),
      picture: channelAvatarTopic(channels, details.shown),
    };
  });
  TestBed.tick();
  await vi.waitFor(() => expect(dashboard.lessons.loadState()).toBe('loaded'), soon);

  const { channels, lessons, videos, leagues, rules } = dashboard;
  const sections = [channels, lessons, videos, leagues];
  const showsSuccess = computed(() => [...sections, rules].some(({ message }) => message() !== null));
  function clear(): void {
    for (const { showResult } of sections) showResult();
    rules.clearStructureFeedback();
  }
  async function coach(name: string) {
    const availability = [{ id: 'a', weekday: 1, startTime: '18:00', endTime: '21:00' }] as const;
    const { coachId } = await training.saveCoach({ clubId, name, description: '', availability, status: 'active' });
    await vi.waitFor(() => expect(lessons.activeCoaches().some(({ id }) => id === coachId)).toBe(true), soon);
    return lessons.activeCoaches().find(({ id }) => id === coachId)!;
  }
  async function group(description: string) {
    await training.saveGroup({ ...planOf(await coach(description)), description });
    const found = () => lessons.groups().find((known) => known.description === description);
    await vi.waitFor(() => expect(found()).toBeDefined(), soon);
    return found()!;
  }
  async function channel(title: string) {
    const { id } = await chat.createCustomChannel({ leagueId, title, accessMode: 'league' });
    dashboard.details.openAdminChatChannelDetailsFromList(id);
    return id;
  }
  return { ...dashboard, showsSuccess, clear, coach, group, channel };
}
type Dashboard = Awaited<ReturnType<typeof openDashboard>>;

const planOf = ({ id: coachId }: { readonly id: string }) => ({
  clubId,
  coachId,
  level: 'all' as const,
  durationMinutes: 60,
  capacity: 4,
  startDate: '2026-01-05',
  status: 'open' as const,
  weeklySlots: [{ id: 'a', weekday: 1 as const, startTime: '18:00' }],
});

/** What an admin can submit. Each submission has a unique `name`, by which its records are found. */
const submissions: Readonly<Record<string, (dashboard: Dashboard, name: string) => Promise<Submission>>> = {
  async 'a coach'({ coaches, showsSuccess }, name) {
    coaches.openNewCoach();
    coaches.edit({ name });
    return {
      send: coaches.saveCoach,
      showsSuccess,
      stored: async () => (await withValue('trainingCoaches', 'name', name)).length,
    };
  },
  async 'a coach with a photo'({ coaches, showsSuccess }, name) {
    coaches.openNewCoach();
    coaches.edit({ name });
    coaches.selectCoachPhoto(await chosenPicture());
    return {
      send: coaches.saveCoach,
      showsSuccess,
      stored: async () =>
        (await withValue('trainingCoaches', 'name', name)).filter(
          ({ data }) => data['status'] === 'active' && data['photoUrl'],
        ).length,
      isLong: true,
    };
  },
  async 'archiving a coach'({ coaches, coach, showsSuccess }, name) {
    const left = await coach(name);
    return {
      send: () => coaches.archiveCoach(left),
      showsSuccess,
      stored: async () =>
        (await withValue('trainingCoaches', 'name', name)).filter(({ data }) => data['status'] === 'archived').length,
    };
  },
  async 'days off'({ daysOff, coach, showsSuccess }, name) {
    daysOff.openCoachUnavailability(await coach(name));
    daysOff.toggleCoachUnavailabilityDate(daysOff.calendarDays().at(-1)!);
    return {
      send: () => daysOff.saveCoachUnavailability(),
      showsSuccess,
      stored: async () => {
        const [stored] = await withValue('trainingCoaches', 'name', name);
        return (stored!.data['unavailability'] as unknown[]).length;
      },
    };
  },
  async 'a class'({ classes, coach, showsSuccess }, name) {
    const { id: coachId } = await coach(name);
    classes.openNewGroup();
    classes.change({ coachId, description: name });
    return {
      send: classes.saveGroup,
      showsSuccess,
      stored: async () => (await withValue('trainingGroups', 'description', name)).length,
    };
  },
  async 'classes for all free hours'({ automatic, coach, lessons, showsSuccess }, name) {
    const { id: coachId } = await coach(name);
    automatic.openAutomaticGroupGenerator();
    automatic.change({ coachId, durationMinutes: 180 });
    const stored = async () => (await withValue('trainingGroups', 'coachId', coachId)).length;
    return {
      async send() {
        // Classes of an unanswered attempt are shown before the retry, and take the coach's hours.
        const known = await stored();
        const shown = () => lessons.groups().filter((group) => group.coachId === coachId);
        await vi.waitFor(() => expect(shown()).toHaveLength(known), soon);
        await automatic.generateAutomaticGroups();
      },
      showsSuccess,
      stored,
    };
  },
  async 'adding a player to a class'({ enrolment, group, showsSuccess }, name) {
    const joined = await group(name);
    await vi.waitFor(() => expect(enrolment.manualPlayerCandidates()).not.toEqual([]), soon);
    const [player] = enrolment.manualPlayerCandidates();
    return {
      send: () => enrolment.addManualPlayer(joined, player!),
      showsSuccess,
      stored: async () => (await withValue('trainingEnrollments', 'groupId', joined.id)).length,
    };
  },
  async 'removing a player from a class'({ enrolment, group, showsSuccess }, name) {
    const left = await group(name);
    const place = { clubId, groupId: left.id, userId: 'ana' };
    await TestBed.inject(TrainingService).addGroupParticipant(place);
    return {
      send: () =>
        enrolment.removePlayer(left, { ...place, playerId: `${clubId}__player__ana`, displayName: 'Ana Reis' }),
      showsSuccess,
      stored: async () =>
        (await withValue('trainingEnrollments', 'status', 'cancelled')).filter(
          ({ data }) => data['groupId'] === left.id,
        ).length,
    };
  },
  async 'a new capacity for a class'({ classes, group, showsSuccess }, name) {
    const changed = await group(name);
    classes.editGroup(changed);
    classes.change({ capacity: 7 });
    return {
      send: classes.saveGroup,
      showsSuccess,
      stored: async () =>
        (await withValue('trainingGroups', 'capacity', 7)).filter(({ id }) => id === changed.id).length,
    };
  },
  async 'accepting a join request for a class'({ lessons, waiting, group, showsSuccess }, name) {
    const { id: groupId, coachId } = await group(name);
    const id = `${groupId}__ana`;
    const request = { id, clubId, groupId, coachId, userId: 'ana', displayName: 'Ana Reis', status: 'pending' };
    const requestedAt = '2026-01-05T10:00:00.000Z';
    await hook('PUT', `documents/clubAccounts/${clubId}/trainingJoinRequests/${id}`, { ...request, requestedAt });
    const asked = () => lessons.pendingRequests().find((known) => known.id === id);
    await vi.waitFor(() => expect(asked()).toBeDefined(), soon);
    const known = asked()!;
    return {
      send: () => waiting.resolveRequest(known, 'accepted'),
      showsSuccess,
      stored: async () => (await withValue('trainingEnrollments', 'groupId', groupId)).length,
    };
  },
  async 'archiving a class'({ enrolment, group, showsSuccess }, name) {
    const ended = await group(name);
    return {
      send: () => enrolment.archiveGroup(ended),
      showsSuccess,
      stored: async () =>
        (await withValue('trainingGroups', 'status', 'archived')).filter(({ id }) => id === ended.id).length,
    };
  },
  async 'a channel'({ creation, showsSuccess }, name) {
    creation.form.change({ title: name });
    return {
      send: creation.createAdminChatChannel,
      showsSuccess,
      stored: async () => (await withValue('chats', 'title', name)).length,
    };
  },
  async 'renaming a channel'({ editor, details, channel, showsSuccess }, name) {
    await channel(name);
    editor.openAdminChatEditChannel(details.shown()!);
    editor.form.change({ title: `${name}, novo` });
    return {
      send: editor.saveAdminChatEditedChannel,
      showsSuccess,
      stored: async () => (await withValue('chats', 'title', `${name}, novo`)).length,
    };
  },
  async 'a picture for a channel'({ picture, channel, showsSuccess }, name) {
    const id = await channel(name);
    return {
      send: async () => picture.onAdminChatDetailAvatarFileSelected(await chosenPicture()),
      showsSuccess,
      stored: async () => (await withValue('chats', 'id', id)).filter(({ data }) => data['avatarStoragePath']).length,
      isLong: true,
    };
  },
  async 'archiving a channel'({ details, channel }, name) {
    const id = await channel(name);
    const isArchived = () => details.shown()?.status === 'archived';
    return {
      send: async () => isArchived() || (await details.toggleAdminChatDetailArchiveStateFromModal()),
      showsSuccess: isArchived,
      stored: async () => (await withValue('chats', 'status', 'archived')).filter((chat) => chat.id === id).length,
    };
  },
  async 'deleting a channel'({ details, channel, showsSuccess }, name) {
    const id = await channel(name);
    await details.toggleAdminChatDetailArchiveStateFromModal();
    return {
      send: details.deleteAdminChatChannelFromModal,
      showsSuccess,
      stored: async () => ((await withValue('chats', 'id', id)).length === 0 ? 1 : 0),
    };
  },
  async 'an emoji'({ settings }, name) {
    const emoji = ['🎾', '🏓', '🥎', '🏸'][numberOf(name)]!;
    // Another admin has added an emoji since the settings were loaded.
    const { data } = await hook<Stored>('GET', `documents/leagues/${leagueId}`);
    const known = data['chatSettings'] as { readonly customEmojis: readonly string[] };
    const theirs = ['🥇', '🥈', '🥉', '🏅'][numberOf(name)]!;
    const chatSettings = { ...known, customEmojis: [...known.customEmojis, theirs] };
    await hook('PUT', `documents/leagues/${leagueId}`, { ...data, chatSettings });
    settings.typeEmoji(emoji);
    const isShown = () => settings.settings().customEmojis.includes(emoji);
    return {
      send: settings.addAdminChatCustomEmoji,
      showsSuccess: isShown,
      stored: async () => {
        const [league] = await withValue('leagues', 'id', leagueId);
        const { customEmojis = [] } = (league!.data['chatSettings'] ?? {}) as { customEmojis?: string[] };
        expect.soft(customEmojis, name).toContain(theirs);
        return customEmojis.filter((one) => one === emoji).length;
      },
    };
  },
  async 'a file size limit'({ settings, showsSuccess }, name) {
    const imageMaxSizeMb = 11 + numberOf(name);
    settings.change({ imageMaxSizeMb });
    return {
      send: settings.saveAdminChatFileSettings,
      showsSuccess,
      stored: async () => {
        const [league] = await withValue('leagues', 'id', leagueId);
        const stored = league!.data['chatSettings'] as { imageMaxSizeMb?: number } | undefined;
        return stored?.imageMaxSizeMb === imageMaxSizeMb ? 1 : 0;
      },
    };
  },
  async 'permissions of admins'({ permissions }, name) {
    const before = (await collection('adminAuditLogs')).length;
    const key = numberOf(name) % 2 === 0 ? 'matches' : 'audit';
    permissions.toggleLeagueAdminPermission(key);
    return {
      send: permissions.saveLeagueAdminPermissions,
      showsSuccess: () => !permissions.hasEdits(),
      stored: async () => (await collection('adminAuditLogs')).length - before,
    };
  },
  async 'the colours of a league'({ branding }, name) {
    const primary = `#00000${numberOf(name)}`;
    branding.onPrimaryColorInput({ target: { value: primary } } as unknown as Event);
    return {
      send: branding.saveLeagueBranding,
      showsSuccess: () => branding.outcome().message !== undefined,
      stored: async () => {
        const [league] = await withValue('leagues', 'id', leagueId);
        return (league!.data['colors'] as { primary: string }).primary === primary ? 1 : 0;
      },
    };
  },
  async 'renaming a league'({ naming, leagues, showsSuccess }, name) {
    naming.requestRenameSetupLeague(leagues.selectedLeague()!);
    naming.onRenameLeagueNameInput(name);
    return {
      send: naming.confirmRenameSetupLeague,
      showsSuccess,
      stored: async () => (await withValue('leagues', 'name', name)).length,
    };
  },
  async 'a logo for a league'({ naming, leagues, showsSuccess }) {
    const logo = async () => (await withValue('leagues', 'id', leagueId))[0]!.data['logoStoragePath'];
    const before = await logo();
    naming.requestRenameSetupLeague(leagues.selectedLeague()!);
    naming.onRenameLeagueLogoFileSelected(await chosenPicture());
    return {
      send: naming.confirmRenameSetupLeague,
      showsSuccess,
      stored: async () => ((await logo()) === before ? 0 : 1),
      isLong: true,
    };
  },
  async 'renaming the club'({ clubDetails }, name) {
    clubDetails.openAdminClubDetails();
    const input = Object.assign(document.createElement('input'), { value: name });
    input.addEventListener('input', clubDetails.onAdminClubNameInput);
    input.dispatchEvent(new Event('input'));
    return {
      send: clubDetails.saveAdminClubDetails,
      showsSuccess: () => !clubDetails.adminClubDetailsOpen(),
      stored: async () => (await withValue('clubAccounts', 'name', name)).length,
    };
  },
  async 'rules for the next season'({ rules, saving, showsSuccess }, name) {
    const roundsPerSeason = 11 + numberOf(name);
    rules.updateStructureNumberField('roundsPerSeason', {
      target: { value: `${roundsPerSeason}` },
    } as unknown as Event);
    return {
      async send() {
        await saving.requestSaveStructureSettings();
        await saving.confirmDeferredStructureSave();
      },
      showsSuccess,
      isShown: () => !rules.hasStructureChanges() && rules.shownError() === null,
      stored: async () => {
        const [league] = await withValue('leagues', 'id', leagueId);
        const planned = league!.data['nextSeasonStructureSettings'] as { roundsPerSeason: number } | undefined;
        return planned?.roundsPerSeason === roundsPerSeason ? 1 : 0;
      },
    };
  },
  async 'the video channel'({ videoChannel, videos, showsSuccess }, name) {
    const sourceUrl = `https://www.youtube.com/@clube${numberOf(name)}`;
    // The form follows the stored value, so wait for the update of the last attempt.
    const [stored] = await collection('clubYouTubeChannels');
    await vi.waitFor(() => expect(videos.channel()?.sourceUrl).toBe(stored?.data['sourceUrl']), soon);
    TestBed.tick();
    videoChannel.updateChannelSource({ target: { value: sourceUrl } } as unknown as Event);
    return {
      send: videoChannel.saveChannel,
      showsSuccess,
      stored: async () => (await withValue('clubYouTubeChannels', 'sourceUrl', sourceUrl)).length,
    };
  },
  async 'enabling or disabling the video channel'({ videoChannel, videos }) {
    const stored = async () => (await collection('clubYouTubeChannels'))[0]!.data['enabled'];
    const before = await stored();
    const isShown = () => videos.channel()?.enabled !== before;
    await vi.waitFor(() => expect(isShown()).toBe(false), soon);
    return {
      async send() {
        await videoChannel.toggleConfiguredChannel();
        if ((await stored()) !== before) await vi.waitFor(() => expect(isShown()).toBe(true), soon).catch(() => false);
      },
      showsSuccess: isShown,
      stored: async () => ((await stored()) === before ? 0 : 1),
    };
  },
  async 'publishing several videos'({ library, videos, showsSuccess }, name) {
    await vi.waitFor(() => expect(videos.allVideos().length).toBeGreaterThan(3), soon);
    const id = [...videos.allVideos().map((known) => known.id)].sort()[numberOf(name)]!;
    const { data } = await hook<Stored>('GET', `documents/clubYouTubeVideos/${id}`);
    await hook('PUT', `documents/clubYouTubeVideos/${id}`, { ...data, visibility: 'draft' });
    await vi.waitFor(() => expect(library.draftVideos().map((draft) => draft.id)).toContain(id), soon);
    library.toggleVideoSelection(id, { target: { checked: true } } as unknown as Event);
    library.preparePublishSelected();
    return {
      send: library.confirmBulkPublish,
      showsSuccess,
      stored: async () =>
        (await withValue('clubYouTubeVideos', 'visibility', 'published')).filter((one) => one.id === id).length,
    };
  },
  async 'a video'({ video, videos, showsSuccess }, name) {
    await vi.waitFor(() => expect(videos.allVideos().length).toBeGreaterThan(3), soon);
    const id = [...videos.allVideos().map((known) => known.id)].sort()[numberOf(name)]!;
    video.openVideoEditor(videos.allVideos().find((known) => known.id === id)!);
    video.updateEditorFeatured({ target: { checked: true } } as unknown as Event);
    return {
      send: video.saveVideo,
      showsSuccess,
      stored: async () =>
        (await withValue('clubYouTubeVideos', 'featured', true)).filter((one) => one.id === id).length,
    };
  },
  async 'a new admin'({ admins }) {
    await vi.waitFor(() => expect(admins.leagueAdminCandidateItems()).not.toEqual([]), soon);
    const [candidate] = admins.leagueAdminCandidateItems();
    const isAdmin = () => admins.leagueAdminDirectoryItems().some(({ userId }) => userId === candidate!.userId);
    return {
      async send() {
        admins.openLeagueAdminPromotionModal();
        admins.onLeagueAdminCandidateChange(candidate!.userId);
        await admins.promoteSelectedLeagueAdmin();
        // The list is updated once the new admin's profile is loaded.
        if (!admins.dialogOpen()) await vi.waitFor(() => expect(isAdmin()).toBe(true));
      },
      showsSuccess: isAdmin,
      stored: async () => (await withValue('adminAuditLogs', 'targetUserId', candidate!.userId)).length,
    };
  },
  async 'removing an admin'({ admins }) {
    const [admin] = admins.leagueAdminDirectoryItems().filter((item) => admins.canDemoteLeagueAdmin(item));
    const { userId } = admin!;
    const isAdmin = () => admins.leagueAdminDirectoryItems().some((item) => item.userId === userId);
    return {
      send: async () => isAdmin() && (await admins.demoteLeagueAdmin(userId)),
      showsSuccess: () => !isAdmin(),
      stored: async () =>
        (await withValue('adminAuditLogs', 'targetUserId', userId)).filter(
          ({ data }) => data['action'] === 'league_admin.demoted',
        ).length,
    };
  },
  async 'a decision on a report'({ moderation, channels }, name) {
    const messageId = slugOf(name);
    const id = `${messageId}__ana`;
    const report = { id, leagueId, messageId, channelId: 'x', reportedByUserId: 'ana', status: 'open' };
    await hook('PUT', `documents/chatMessageReports/${id}`, report);
    await moderation.loadAdminChatModerationLogs();
    return {
      send: () => moderation.updateAdminChatReportStatusFromList(id, 'reviewed'),
      showsSuccess: () => channels.message() !== null,
      stored: async () =>
        (await withValue('chatMessageReports', 'status', 'reviewed')).filter((stored) => stored.id === id).length,
    };
  },
  async 'a league'({ wizard, leagues }, name) {
    const before = leagues.selectedLeague()!;
    wizard.openSetupWizard();
    wizard.change({ leagueName: name, divisionsCount: 1, playersImportText: 'Rui Novo;;;;1' });
    return {
      async send() {
        await wizard.finishSetupWizard();
        if (wizard.wizardMessage()) leagues.selectSetupLeague(before);
      },
      showsSuccess: () => wizard.wizardMessage() !== null,
      stored: async () => (await withValue('leagues', 'name', name)).filter(({ data }) => data['active']).length,
      isLong: true,
    };
  },
  async 'deleting a league'({ deletion, leagues, showsSuccess }, name) {
    const league = { ...leagues.selectedLeague()!, id: `clube-marlume--liga-${numberOf(name)}`, name };
    await TestBed.inject(FirebaseDataService).upsertLeague(league);
    deletion.requestDeleteSetupLeague(league);
    deletion.typed.set('apagar');
    return {
      send: deletion.confirmDeleteSetupLeague,
      showsSuccess,
      stored: async () => ((await withValue('leagues', 'name', name)).length === 0 ? 1 : 0),
    };
  },
  async 'resetting a season'({ reset, leagues, showsSuccess }, name) {
    const id = `${leagueId}-season-1-division-1-round-9-match-${numberOf(name)}`;
    const divisionId = `${leagueId}-season-1-division-1`;
    await hook('PUT', `documents/matches/${id}`, { id, divisionId, status: 'scheduled' });
    reset.requestResetSeasonForLeague(leagues.itemOfLeague(leagueId)!.league);
    reset.typed.set('repor');
    return {
      send: reset.confirmResetSeason,
      showsSuccess,
      stored: async () => ((await withValue('matches', 'id', id)).length === 0 ? 1 : 0),
    };
  },
};

type Players = Awaited<ReturnType<typeof openPlayers>>;
async function openPlayers() {
  await hook('POST', 'reset', { seed: 'clube' });
  const section = await openPlayersSection();
  const { host, club, directory, detail, message } = section;
  const closeDetails = detail.closePlayerDetails;
  const requests = TestBed.runInInjectionContext(() => joinRequestsTopic(host, club, directory));
  const loadRequests = () => void requests.loadClubJoinRequests();
  const around = { host, club, directory, closeDetails, loadRequests };
  const access = TestBed.runInInjectionContext(() => accountAccessTopic(around));
  /** A card without an account. */
  async function newcomer(name: string) {
    const { creation, person } = section;
    creation.openPlayerCreateModal();
    creation.changeForm({ name, accountMode: 'invite', email: addressOf(name), leagueStatus: 'inactive' });
    await creation.createPlayerInDivision();
    return person(name);
  }
  return { ...section, access, requests, newcomer, showsSuccess: () => message() !== null, clear: host.clearMessages };
}
const addressOf = (name: string): string => `${slugOf(name)}@x.test`;

const playerSubmissions: Readonly<Record<string, (players: Players, name: string) => Promise<Submission>>> = {
  async 'a player'({ creation, showsSuccess }, name) {
    creation.openPlayerCreateModal();
    const divisionId = 'liga-noturna-season-1-division-1';
    creation.changeForm({ name, accountMode: 'invite', email: addressOf(name), leagueStatus: 'active', divisionId });
    return {
      send: creation.createPlayerInDivision,
      showsSuccess,
      stored: async () => (await withValue('clubPlayers', 'displayName', name)).length,
    };
  },
  async 'an invitation'({ invites, newcomer, showsSuccess }, name) {
    await newcomer(name);
    const email = addressOf(name);
    return {
      async send() {
        invites.toggleClubAccountInviteSelection(
          invites.items().find((item) => item.email === email)!,
          true,
        );
        await invites.createInvitesForSelectedClubPlayers();
      },
      // The row may also show the success, because the list is live.
      showsSuccess: () =>
        showsSuccess() || invites.items().some((item) => item.email === email && item.inviteStatus === 'pending'),
      async stored() {
        const traces = await withValue('adminAuditLogs', 'entityLabel', name);
        expect.soft(await withValue('clubInvites', 'email', email), name).toHaveLength(traces.length);
        return traces.length;
      },
    };
  },
  async 'deleting an invitation'({ invites, newcomer, showsSuccess }, name) {
    await newcomer(name);
    const email = addressOf(name);
    const found = () => invites.items().find((item) => item.email === email)!;
    invites.toggleClubAccountInviteSelection(found(), true);
    await invites.createInvitesForSelectedClubPlayers();
    const item = found();
    return {
      send: () => invites.deleteClubAccountInvite(item),
      showsSuccess,
      stored: async () => 1 - (await withValue('clubInvites', 'email', email)).length,
    };
  },
  async 'enabling join requests'({ requests }) {
    await requests.loadClubJoinRequests();
    const wanted = !requests.isVisible();
    return {
      send: () => requests.toggleClubJoinRequestsEnabled(wanted),
      showsSuccess: () => requests.isVisible() === wanted,
      stored: async () =>
        (await withValue('clubAccounts', 'joinRequestsEnabled', wanted)).filter(({ id }) => id === clubId).length,
    };
  },
  async 'refusing a join request'({ requests }, name) {
    const id = slugOf(name);
    const asked = { id, clubId, userId: 'nuno', displayName: name, status: 'pending', requestCount: 1 };
    await hook('PUT', `documents/clubJoinRequests/${id}`, asked);
    await requests.loadClubJoinRequests();
    const request = () => requests.pendingClubJoinRequests().find((pending) => pending.id === id);
    return {
      send: () => requests.refuseClubJoinRequest(request()!),
      showsSuccess: () => request() === undefined,
      stored: async () =>
        (await withValue('clubJoinRequests', 'status', 'rejected')).filter((one) => one.id === id).length,
    };
  },
  async 'disabling a player'({ access, newcomer, showsSuccess }, name) {
    const item = await newcomer(name);
    return {
      send: () => access.removeDirectoryPlayer(item),
      showsSuccess,
      stored: async () =>
        (await withValue('clubPlayers', 'displayName', name)).filter(({ data }) => data['accountStatus'] === 'disabled')
          .length,
    };
  },
};

afterEach(() => vi.restoreAllMocks());

async function expectAllStoredOnce<T extends { readonly clear: () => void }>(
  trouble: (typeof allTroubles)[number],
  place: T,
  kinds: Readonly<Record<string, (place: T, name: string) => Promise<Submission>>>,
): Promise<void> {
  const expectStoredOnce = outagesOfThisDevice(trouble);
  for (const [what, open] of Object.entries(kinds)) {
    await expectStoredOnce(what, async (name) => {
      const submission = await open(place, name);
      place.clear();
      return submission;
    });
  }
}

describe.each(allTroubles)('after %s', (trouble) => {
  it(
    'a retry stores each submission of the dashboard once',
    async () => expectAllStoredOnce(trouble, await openDashboard(), submissions),
    480_000,
  );
  it(
    'a retry stores each submission about players once',
    async () => expectAllStoredOnce(trouble, await openPlayers(), playerSubmissions),
    240_000,
  );
});
