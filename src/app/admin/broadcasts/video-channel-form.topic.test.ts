import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import type { ClubYouTubeChannel } from '../../core/data/media/club-youtube-channel.record';
import { ClubMediaService } from '../../domain/media/club-media.service';
import type { ClubLibraryTopic } from './club-library.topic';
import { videoChannelFormTopic } from './video-channel-form.topic';

it('keeps what an admin types while another admin disables the channel', () => {
  const old = { sourceUrl: 'https://www.youtube.com/@old', enabled: true, updatedAt: '2026-01-01' };
  const [clubId, channel] = [signal('club-1'), signal(old as ClubYouTubeChannel)];
  TestBed.configureTestingModule({ providers: [{ provide: ClubMediaService, useValue: {} }] });
  const library = { clubId, channel, showError: vi.fn() } as unknown as ClubLibraryTopic;
  const form = TestBed.runInInjectionContext(() => videoChannelFormTopic(library));
  expect(form.channelSource()).toBe(old.sourceUrl);

  const typed = 'https://www.youtube.com/@new';
  form.updateChannelSource({ target: { value: typed } } as unknown as Event);
  channel.update((stored) => ({ ...stored, enabled: false, updatedAt: '2026-01-02' }));
  TestBed.tick();
  expect([form.channelSource(), form.channelEnabled()]).toEqual([typed, false]);

  clubId.set('club-2');
  expect(form.channelSource()).toBe(old.sourceUrl);
});
