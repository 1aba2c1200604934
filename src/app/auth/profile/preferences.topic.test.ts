import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { openWorld } from '../../../testing/world';
import { CurrentUserService } from '../../core/session/current-user.service';
import { profileTexts } from '../../i18n/profile.texts';
import { preferencesTopic } from './preferences.topic';
import { profileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

openWorld();
const texts = profileTexts['en-GB'];

/** The topic over a database that answers each write when the test says so. */
function openPreferences() {
  const writes: { resolve: () => void; reject: (failure: Error) => void }[] = [];
  const write = () => new Promise<void>((resolve, reject) => writes.push({ resolve, reject }));
  vi.spyOn(TestBed.inject(CurrentUserService), 'toggleNotificationSetting').mockImplementation(write);
  const scene = {
    perUser: <T>(start: () => T) => signal(start()),
    currentUser: signal(null),
    editableLanguage: signal('en-GB'),
    texts: signal(texts),
  } as unknown as ProfileSceneTopic;
  const feedback = profileFeedbackTopic(scene);
  const topic = TestBed.runInInjectionContext(() => preferencesTopic(scene, feedback));
  return { topic, feedback, writes };
}

describe('saving preferences by themselves', () => {
  afterEach(() => vi.restoreAllMocks());

  it('tells only how the latest of several changes ended', async () => {
    const { topic, feedback, writes } = openPreferences();
    const first = topic.toggleNotificationSetting('chatEnabled');
    const second = topic.toggleNotificationSetting('matchEnabled');
    writes[0]?.reject(new Error('refused'));
    await first;
    expect(topic.preferenceSaveLabel()).toBe('Saving automatically…');
    writes[1]?.resolve();
    await second;
    expect(topic.preferenceSaveLabel()).toBe('Changes saved');
    expect(feedback.profileError()).toBeNull();
  });

  it('says what to do without a connection, and takes it back once the change has arrived', async () => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    const { topic, feedback, writes } = openPreferences();
    const change = topic.toggleNotificationSetting('chatEnabled');
    await vi.waitFor(() => expect(feedback.profileError()).toBe(texts.securityNetworkError));
    expect(topic.preferenceSaveLabel()).toBe('Could not save automatically');
    writes[0]?.resolve();
    await change;
    expect(topic.preferenceSaveLabel()).toBe('Changes saved');
    expect(feedback.profileError()).toBeNull();
  });
});
