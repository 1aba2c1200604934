import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { CodedError } from '../core/connection/failure.rules';
import { failureText } from '../core/connection/failure-text';
import { openWorld } from '../../testing/open-world';
import { CurrentUserService } from '../core/session/current-user.service';
import { profileTexts } from '../i18n/profile.texts';
import { preferencesTopic } from './preferences.topic';
import { profileFeedbackTopic } from './profile-feedback.topic';
import type { ProfileSceneTopic } from './profile-scene.topic';

openWorld();
const texts = profileTexts['en-GB'];

/** Returns the topic and its pending writes. The test sends the response to each write. */
function openPreferences() {
  const writes: { resolve: () => void; reject: (failure: Error) => void }[] = [];
  const write = () => new Promise<void>((resolve, reject) => writes.push({ resolve, reject }));
  vi.spyOn(TestBed.inject(CurrentUserService), 'toggleNotificationSetting').mockImplementation(write);
  const scene = {
    perUser: <T>(start: () => T) => signal(start()),
    currentUser: signal(null),
    userId: signal('ana'),
    editableLanguage: signal('en-GB'),
    texts: signal(texts),
  } as unknown as ProfileSceneTopic;
  const feedback = profileFeedbackTopic(scene);
  const topic = TestBed.runInInjectionContext(() => preferencesTopic(scene, feedback));
  return { topic, feedback, writes };
}

describe('preferences', () => {
  afterEach(() => vi.restoreAllMocks());

  it('are saved when all writes succeed, and keep reporting a failed one', async () => {
    const { topic, feedback, writes } = openPreferences();
    const change = () => topic.toggleNotificationSetting('chatEnabled');
    const label = () => topic.preferenceSaveLabel();
    const both = [change(), change()];
    writes[0]?.resolve();
    await both[0];
    expect(label()).toBe('Saving automatically…');
    writes[1]?.resolve();
    await both[1];
    expect(label()).toBe('Changes saved');

    const refused = [change(), change()];
    writes[2]?.reject(new CodedError('unavailable'));
    await refused[0];
    writes[3]?.resolve();
    await refused[1];
    expect(label()).toBe('Could not save automatically');
    expect(feedback.profileError()).toBe(failureText(new CodedError('unavailable')));

    const last = change();
    expect([label(), feedback.profileError()]).toEqual(['Saving automatically…', null]);
    writes[4]?.resolve();
    await last;
    expect(label()).toBe('Changes saved');
  });
});
