import { describe, expect, it } from 'vitest';

import { openWorld } from './calls.fixture';

const clubId = 'clube-marlume';
const leagueId = 'liga-de-verao';
const nextYear = new Date().getFullYear() + 1;
const open = () => {
  const { call } = openWorld();
  return {
    picture: (folder: string, url: string) =>
      folder === 'club-training'
        ? call('olga', 'saveTrainingCoach', {
            clubId,
            name: 'Rita',
            availability: [{ weekday: 2, startTime: '18:00', endTime: '21:00' }],
            status: 'active',
            photoStoragePath: `club-training/${clubId}/a.png`,
            photoUrl: url,
          })
        : call('olga', 'createFriendlyMatch', {
            ...game(`${nextYear}-05-01T10:00:00.000Z`),
            type: 'event',
            imageStoragePath: `friendly-match-events/${leagueId}/a.png`,
            imageUrl: url,
          }),
    game: (startsAt: string) => call('ana', 'createFriendlyMatch', game(startsAt)),
    dayOff: (date: string) =>
      call('olga', 'saveTrainingCoachUnavailability', {
        clubId,
        coachId: `${clubId}-rui-lobo`,
        unavailability: [{ date, kind: 'vacation' }],
      }),
    lessons: (startDate: string) =>
      call('olga', 'saveTrainingGroup', {
        clubId,
        coachId: `${clubId}-rui-lobo`,
        level: 'all',
        durationMinutes: 60,
        capacity: 2,
        weeklySlots: [{ id: 'a', weekday: 1, startTime: '19:30' }],
        status: 'open',
        startDate,
      }),
  };
};
const game = (startsAt: string) => ({
  leagueId,
  channelIds: [`${clubId}__global`],
  startsAt,
  capacity: 4,
  level: 'm3',
});

describe.each([
  ['club-training', clubId],
  ['friendly-match-events', leagueId],
])('a picture in %s', (folder, owner) => {
  const file = encodeURIComponent(`${folder}/${owner}/a.png`);
  const hosted = 'https://firebasestorage.googleapis.com/v0/b';

  it.each([
    `${hosted}/test.appspot.com/o/${file}?alt=media&token=t`,
    `${hosted}/test.firebasestorage.app/o/${file}?alt=media&token=t`,
    `http://127.0.0.1:8787/v0/b/test/o/${file}?alt=media&token=t`,
  ])('is accepted from the project’s own storage: %s', (url) => {
    open().picture(folder, url);
  });

  it.each([
    `https://x.test/v0/b/test.appspot.com/o/${file}`,
    `${hosted}/another.appspot.com/o/${file}`,
    `${hosted}/test.appspot.com.x.test/o/${file}`,
    `${hosted}/test.appspot.com/o/${file.replace('a.png', 'b.png')}`,
    `${hosted}/test.appspot.com/o/${file}%2Fb`,
    `https://x.test/?${hosted}/test.appspot.com/o/${file}`,
    `javascript:alert(1)//${hosted}/test.appspot.com/o/${file}`,
  ])('is rejected from any other address: %s', (url) => {
    expect(() => open().picture(folder, url)).toThrow(expect.objectContaining({ code: 'invalid-argument' }));
  });
});

it.each([
  ['game', 'T10:00:00.000Z'],
  ['dayOff', ''],
  ['lessons', ''],
] as const)('%s: accepts a date next year, but none that is years ahead', (what, time) => {
  open()[what](`${nextYear}-05-01${time}`);
  for (const day of ['9999-12-31', '2099-01-01', '+010000-01-01', 'x']) {
    expect(() => open()[what](day + time), day).toThrow(expect.objectContaining({ code: 'invalid-argument' }));
  }
});
