import { computed, inject } from '@angular/core';

import { failureText } from '../core/connection/failure-text';
import { normalizeAppLanguage, type AppLanguage } from '../core/language/app-language';
import { CurrentUserService } from '../core/session/current-user.service';
import type { UserNotificationSettings } from '../core/data/people/user-profile.record';
import { PushNotificationService } from '../domain/push/push-notification.service';
import { preferencesTexts } from './preferences.texts';
import type { ProfileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

export interface ProfileNotificationOption {
  readonly key: keyof UserNotificationSettings;
  readonly label: string;
  readonly description: string;
  readonly enabled: boolean;
  readonly statusLabel: string;
}

export type PreferencesTopic = ReturnType<typeof preferencesTopic>;

/** The language and notification settings. Each change is saved at once. */
export function preferencesTopic(scene: ProfileSceneTopic, feedback: ProfileFeedbackTopic) {
  const users = inject(CurrentUserService);
  const push = inject(PushNotificationService);
  const { currentUser, editableLanguage, texts } = scene;

  const preferenceSaveState = scene.perUser((): 'idle' | 'saving' | 'saved' | 'error' => 'idle');

  const preferenceSaveLabel = computed(() => {
    const state = preferenceSaveState();
    return state === 'idle' ? '' : preferencesTexts[editableLanguage()][state];
  });

  let running = 0;

  /** Changes can run at the same time: "saved" only shows when all of them have succeeded. */
  async function save(change: () => Promise<void>, failed = () => texts().profileSaveError): Promise<void> {
    const userId = scene.userId();
    if (running++ === 0) feedback.clearProfileFeedback();
    if (preferenceSaveState() !== 'error' || running === 1) preferenceSaveState.set('saving');
    let outcome: 'saved' | 'error' = 'saved';
    try {
      await change();
    } catch (failure) {
      outcome = 'error';
      if (scene.userId() === userId) feedback.profileError.set(failureText(failure, failed()));
    }
    running--;
    if (scene.userId() !== userId) return;
    if (outcome === 'error' || (running === 0 && preferenceSaveState() === 'saving')) preferenceSaveState.set(outcome);
  }

  const onLanguageChange = (language: AppLanguage) => save(() => users.updateProfileFields({ language }));

  const pushTexts = computed(() => preferencesTexts[normalizeAppLanguage(currentUser()?.language)]);
  const isPushActive = computed(
    () => currentUser()?.notificationSettings.pushEnabled === true && push.permissionStatus() === 'granted',
  );

  const getPushPermissionStatusLabel = computed(() => {
    if (!push.nativePushAvailable) return pushTexts().pushOnDeviceOnly;
    if (!currentUser()?.notificationSettings.pushEnabled) return texts().disabledLabel;
    const labels: Record<ReturnType<typeof push.permissionStatus>, string> = {
      granted: texts().enabledLabel,
      prompt: pushTexts().pushNotAsked,
      checking: pushTexts().pushNotAsked,
      denied: pushTexts().pushBlocked,
      unavailable: pushTexts().pushBlocked,
    };
    return labels[push.permissionStatus()];
  });

  const notificationOptions = computed((): readonly ProfileNotificationOption[] => {
    const settings = currentUser()?.notificationSettings;
    if (!settings) return [];
    const option = (key: keyof UserNotificationSettings, label: string, description: string) => ({
      key,
      label,
      description,
      enabled: settings[key],
      statusLabel: settings[key] ? texts().enabledLabel : texts().disabledLabel,
    });
    return [
      {
        ...option('pushEnabled', pushTexts().pushLabel, texts().pushDescription),
        enabled: isPushActive(),
        statusLabel: getPushPermissionStatusLabel(),
      },
      option('chatEnabled', texts().chatLabel, texts().chatDescription),
      option('matchEnabled', texts().matchLabel, texts().matchDescription),
      ...(scene.canOpenAdmin() ? [option('adminEnabled', texts().adminLabel, texts().adminDescription)] : []),
    ];
  });

  async function togglePush(): Promise<void> {
    if (isPushActive()) return push.disablePush();
    if (await push.requestPermissionAndEnable()) feedback.profileMessage.set(pushTexts().pushEnabled);
    else feedback.profileError.set(pushTexts().pushRefused);
  }

  const toggleNotificationSetting = (key: keyof UserNotificationSettings) =>
    key === 'pushEnabled'
      ? save(togglePush, () => pushTexts().pushRefused)
      : save(() => users.toggleNotificationSetting(key));

  return {
    preferenceSaveState: preferenceSaveState.asReadonly(),
    preferenceSaveLabel,
    preferenceSaving: computed(() => preferenceSaveState() === 'saving'),
    notificationOptions,
    onLanguageChange,
    toggleNotificationSetting,
  };
}
