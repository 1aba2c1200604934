import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { CodedError } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { openWorld } from '../../../testing/open-world';
import type { PlayerAvailability } from '../../core/data/competition/player-availability.record';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { PlayerAvailabilityService } from '../../domain/matches/player-availability.service';
import { profileTexts } from '../../i18n/profile.texts';
import { availabilityTopic } from './availability.topic';
import type { ProfileSceneTopic } from '../profile-scene.topic';

openWorld();
const texts = profileTexts['en-GB'];
const evening = { id: 'stored', dayOfWeek: 2, startTime: '19:00', endTime: '20:00', active: true };
const early = { id: 'early', dayOfWeek: 1, startTime: '07:00', endTime: '09:00', active: true };

/** Returns the topic and its pending reads. The test sends the response to each read. */
function openAvailability() {
  const reads: { resolve: (found: PlayerAvailability) => void; reject: (failure: Error) => void }[] = [];
  const saved: PlayerAvailability[] = [];
  const place = { leagueId: 'liga', seasonId: 'season', userId: 'ana' };
  const empty = { id: 'x', ...place, slots: [] };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: PlayerAvailabilityService,
        useValue: {
          getAvailability: () => empty,
          refreshAvailability: () => new Promise((resolve, reject) => reads.push({ resolve, reject })),
          saveAvailability: async (availability: PlayerAvailability) => void saved.push(availability),
        },
      },
    ],
  });
  vi.spyOn(TestBed.inject(FirebaseAuthService), 'waitForInitialAuthUser').mockResolvedValue({ uid: 'ana' } as never);
  const league = aLeague({ id: 'liga' });
  const scene = {
    isConfigured: true,
    userId: signal('ana'),
    availableLeagues: signal([league]),
    selectedLeague: signal(league),
    activeSeason: signal({ id: 'season' }),
    texts: signal(texts),
  } as unknown as ProfileSceneTopic;
  const topic = TestBed.runInInjectionContext(() => availabilityTopic(scene));
  const answer = async (index: number, ...slots: PlayerAvailability['slots']) => {
    await vi.waitFor(() => expect(reads.length).toBeGreaterThan(index));
    reads[index]?.resolve({ ...empty, slots });
  };
  /** Saves while these slots are stored. */
  const save = async (...slots: PlayerAvailability['slots']) => {
    const next = reads.length;
    const saving = topic.saveAvailability();
    await answer(next, ...slots);
    await saving;
  };
  TestBed.tick();
  return { topic, reads, saved, answer, save };
}

describe('the availability of a player', () => {
  beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());
  afterEach(() => vi.restoreAllMocks());

  it('merges painted cells with a late first answer, and with what another device has stored since', async () => {
    const { topic, saved, answer, save } = openAvailability();
    topic.openAvailabilityEditor();
    topic.paint(['3|10:00'], true);
    await answer(0, evening);
    await vi.waitFor(() => expect(topic.selection()).toEqual(new Set(['2|19:00', '2|19:30', '3|10:00'])));
    await save({ ...evening, endTime: '21:00' });
    expect(saved[0]?.slots.map(({ id }) => id)).toEqual(['availability-2-1900-2100', 'availability-3-1000-1030']);
    expect(topic.availabilityEditorOpen()).toBe(false);
  });

  it('is not saved before the stored slots are read', async () => {
    const { topic, reads, saved, answer } = openAvailability();
    await vi.waitFor(() => expect(reads).toHaveLength(1));
    reads[0]?.reject(new Error('lost'));
    topic.openAvailabilityEditor();
    topic.paint(['3|10:00'], true);

    const failing = topic.saveAvailability();
    await vi.waitFor(() => expect(reads).toHaveLength(2));
    void topic.saveAvailability();
    reads[1]?.reject(new CodedError('unavailable'));
    await failing;
    expect(saved).toEqual([]);
    expect(topic.availabilityError()).toBe(failureText(new CodedError('unavailable')));
    expect(topic.selection()).toEqual(new Set(['3|10:00']));

    const saving = topic.saveAvailability();
    await answer(2, evening);
    await saving;
    expect(saved[0]?.slots).toHaveLength(2);
  });

  it('blocks saving while a painted slot overlaps one outside the grid', async () => {
    const { topic, saved, answer, save } = openAvailability();
    const stored = [early, { ...evening, endTime: '18:00' }];
    await answer(0, ...stored);
    await vi.waitFor(() => expect(topic.availabilitySummaryLabel()).toBe('1 active time'));
    topic.openAvailabilityEditor();
    topic.paint(['1|08:00'], true);
    await save(...stored);
    expect(topic.availabilityError()).toBe(texts.saveBlocked);
    topic.clearAvailabilityGrid();
    await save(...stored);
    expect(saved.map(({ slots }) => slots)).toEqual([[early]]);
  });

  it('warns of overlapping slots outside the grid, and still saves painted ones', async () => {
    const { topic, saved, answer, save } = openAvailability();
    const earlier = { ...early, id: 'earlier', startTime: '06:00', endTime: '07:30' };
    await answer(0, early, earlier);
    await vi.waitFor(() => expect(topic.availabilityWarnings()).toEqual([texts.overlapWarning]));
    topic.openAvailabilityEditor();
    topic.paint(['3|10:00'], true);
    await save(early, earlier);
    expect(saved[0]?.slots).toHaveLength(3);
  });

  it('discards painted cells when the editor is cancelled', async () => {
    const { topic, answer } = openAvailability();
    await answer(0, evening);
    await vi.waitFor(() => expect(topic.selection().size).toBe(2));
    topic.openAvailabilityEditor();
    topic.clearAvailabilityGrid();
    topic.closeAvailabilityEditor();
    expect(topic.selection().size).toBe(2);
  });
});
