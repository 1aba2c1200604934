import { computed, inject } from '@angular/core';

import { oneAtATime } from '../core/connection/one-at-a-time';
import { CurrentUserService } from '../core/session/current-user.service';
import { mapUserGender, type UserGender, type UserProfile } from '../core/data/people/user-profile.record';
import { readAsDataUrl } from '../core/files/read-as-data-url';
import { isNameOfApp } from '../core/names/names-of-app';
import { initialsOf } from '../core/names/initials';
import { nameTyped, withoutAtSigns } from '../core/names/text-keys';
import { DivisionMembershipService } from '../domain/divisions/division-membership.service';
import { buildAvatarPresetDataUrl, isDrawing, pictureOfDrawing, type AvatarPreset } from './avatar-presets';
import { ProfileAvatarStorageService } from './profile-avatar-storage.service';
import { liveForm } from '../shared/live-form';
import type { ProfileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

interface ProfileDraft {
  readonly name: string;
  readonly nickname: string;
  readonly gender: UserGender;
  /** A URL; a data URL while the picture is not uploaded. */
  readonly avatarUrl: string | null;
  readonly avatarFile: File | null;
}

type ProfileChanges = Partial<Pick<UserProfile, 'name' | 'nickname' | 'gender' | 'avatarUrl'>>;

const draftOf = (user: UserProfile | null): ProfileDraft => ({
  name: user?.name ?? '',
  nickname: user?.nickname ?? '',
  gender: user ? mapUserGender(user.gender) : 'unspecified',
  avatarUrl: user?.avatarUrl || null,
  avatarFile: null,
});

export type ProfileEditorTopic = ReturnType<typeof profileEditorTopic>;

export function profileEditorTopic(scene: ProfileSceneTopic, feedback: ProfileFeedbackTopic) {
  const users = inject(CurrentUserService);
  const members = inject(DivisionMembershipService);
  const firebaseProfileAvatarStorageService = inject(ProfileAvatarStorageService);
  const { currentUser, isConfigured, texts } = scene;

  const profileEditorOpen = scene.perUser(() => false);
  const saving = oneAtATime(feedback.profileError);
  const form = liveForm(() => draftOf(currentUser()), scene.userId);
  const draft = form.value;

  function edit(changes: Partial<ProfileDraft>): void {
    form.edit(changes);
    feedback.clearProfileFeedback();
  }

  function openProfileEditor(): void {
    if (!currentUser()) return;
    form.discard();
    feedback.clearProfileFeedback();
    profileEditorOpen.set(true);
  }

  async function onAvatarFileSelected(avatarFile: File | undefined): Promise<void> {
    if (!avatarFile) return;
    if (!avatarFile.type.startsWith('image/')) {
      feedback.profileError.set(texts().avatarInvalidFileLabel);
      return;
    }
    form.edit({ avatarFile });
    try {
      const avatarUrl = await readAsDataUrl(avatarFile);
      if (draft().avatarFile === avatarFile) edit({ avatarUrl });
    } catch {
      if (draft().avatarFile === avatarFile) feedback.profileError.set(texts().avatarReadErrorLabel);
    }
  }

  const buildPreset = (preset: AvatarPreset) =>
    buildAvatarPresetDataUrl(preset, draft().name.trim() || currentUser()?.name || '');

  /** Uploads the avatar if needed, and returns its URL. */
  async function storeAvatar(userId: string, { avatarFile, avatarUrl }: ProfileDraft): Promise<string> {
    const dataUrl = avatarUrl ?? '';
    if (!isConfigured || (!avatarFile && !dataUrl.startsWith('data:image/'))) return dataUrl;
    const file = avatarFile ?? (isDrawing(dataUrl) ? await pictureOfDrawing(dataUrl) : undefined);
    if (file) return (await firebaseProfileAvatarStorageService.uploadProfileAvatar({ userId, file })).url;
    if (isDrawing(dataUrl)) return dataUrl;
    return (await firebaseProfileAvatarStorageService.uploadProfileAvatarDataUrl({ userId, dataUrl })).url;
  }

  async function store(user: UserProfile, changed: ProfileDraft): Promise<void> {
    const before = draftOf(user);
    const isNewPicture = changed.avatarFile !== null || changed.avatarUrl !== before.avatarUrl;
    const avatarUrl = isNewPicture ? await storeAvatar(user.id, changed) : undefined;
    if (scene.userId() !== user.id) return;
    const changes: ProfileChanges = {
      ...(changed.name !== before.name && { name: changed.name }),
      ...(changed.nickname !== before.nickname && { nickname: changed.nickname }),
      ...(changed.gender !== before.gender && { gender: changed.gender }),
      ...(avatarUrl !== undefined && { avatarUrl }),
    };
    await users.updateProfileFields(changes);
    void users.refreshCurrentUserProfileFromFirestore();
    // The server updates the user's cards and places.
    const { name: displayName, nickname } = changes;
    await members.syncCurrentUserProfile({ userId: user.id, displayName, nickname, avatarUrl });
  }

  async function saveProfile(): Promise<void> {
    const user = currentUser();
    if (!user || saving.busy()) return;
    const { name, nickname, ...others } = draft();
    const changed = { name: nameTyped(name), nickname: withoutAtSigns(nickname.trim()), ...others };
    if (!changed.name) {
      feedback.profileError.set(texts().nameRequiredError);
      return;
    }
    if (isNameOfApp(changed.name)) {
      feedback.profileError.set(texts().nameOfAppError(changed.name));
      return;
    }
    feedback.clearProfileFeedback();
    const isSaved = await saving.run(() => store(user, changed), texts().profileSaveError);
    if (!isSaved || scene.userId() !== user.id) return;
    form.discard();
    feedback.profileMessage.set(isConfigured ? texts().profileSavedFirestore : texts().profileSavedLocal);
    profileEditorOpen.set(false);
  }

  return {
    draft,
    profileEditorOpen: profileEditorOpen.asReadonly(),
    profileSaving: saving.busy,
    editablePlayerInitials: computed(() =>
      initialsOf(draft().name.trim() || currentUser()?.name || texts().fallbackPlayerName, 'P'),
    ),
    openProfileEditor,
    closeProfileEditor: () => profileEditorOpen.set(false),
    onNameInput: (name: string) => edit({ name }),
    onNicknameInput: (nickname: string) => edit({ nickname: withoutAtSigns(nickname) }),
    onGenderChange: (gender: UserGender) => edit({ gender }),
    onAvatarFileSelected,
    selectAvatarPreset: (preset: AvatarPreset) => edit({ avatarFile: null, avatarUrl: buildPreset(preset) }),
    clearAvatarSelection: () => edit({ avatarFile: null, avatarUrl: null }),
    saveProfile,
  };
}
