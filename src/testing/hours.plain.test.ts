import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';

const written = { date: '2026-07-03', time: '19:00' };

/** The time zones of phones at the club and elsewhere, and of the server that writes the pushes. */
describe.each(['America/Mexico_City', 'Atlantic/Azores', 'Europe/Lisbon', 'Europe/Madrid', 'UTC'])(
  'in the time zone %s',
  (zone) => {
    beforeAll(() => {
      vi.stubEnv('TZ', zone);
      // Date formatters keep the time zone in which they were created.
      vi.resetModules();
    });
    afterAll(() => {
      vi.unstubAllEnvs();
      vi.resetModules();
    });

    const atHour = (time: string) => new Date(`${written.date}T${time}`);

    it('shows an open game at the local time entered by its creator', async () => {
      const { mapFriendlyMatch, mapFriendlyMatchNotification, writtenStartOf } =
        await import('../app/core/data/matches/friendly-match.record');
      const game = mapFriendlyMatch('f1', {
        ...{ leagueId: 'liga', creatorUserId: 'ana', capacity: 4, level: 'm3', status: 'open' },
        ...{ startsAt: '2026-07-03T19:00:00.000Z', localStart: '2026-07-03T19:00' },
      })!;
      const { toHomeFriendlyMatchCardItem } = await import('../app/league/home/home-cards.rules');
      const { openGameTime } = await import('../app/league/home/open-games/open-games.rules');
      const { homeTexts } = await import('../app/i18n/home.texts');
      const { homePageTexts } = await import('../app/league/home/home-cards.texts');
      const { getFriendlyMatchDateLabel } = await import('../app/shared/friendly-match/friendly-match-labels.rules');
      const { buildFriendlyMatchInboxNotification } =
        await import('../app/domain/notifications/friendly-match-notifications.rules');
      const notification = mapFriendlyMatchNotification('n', {
        ...{ kind: 'open_match_created', userId: 'bruno', channelId: 'c', messageId: 'm', matchId: 'f1' },
        createdAt: '2026-07-01T10:00:00.000Z',
      })!;
      const page = homePageTexts['pt-PT'];
      const noon = atHour('12:00');
      expect({
        home: toHomeFriendlyMatchCardItem(game, { language: 'pt-PT', shared: homeTexts['pt-PT'], page }).slotPrimary,
        list: openGameTime(writtenStartOf(game), noon, 'pt-PT', page),
        chat: getFriendlyMatchDateLabel(game, noon, 'pt-PT', { today: 'Hoje', tomorrow: 'Amanhã' }),
        'inbox and push': buildFriendlyMatchInboxNotification('pt-PT', notification, game).body,
      }).toEqual({
        home: 'sexta, 03/07 · 19:00',
        list: 'Hoje, 03/07, 19:00',
        chat: 'Hoje, 03/07, 19:00',
        'inbox and push': '03/07, 19:00 · 4 jogadores · M3',
      });
    });

    it('lists a class as the next one until it starts', async () => {
      const { getUpcomingTrainingSessions } = await import('../app/domain/training/training-sessions.rules');
      const { mapTrainingGroup } = await import('../app/core/data/training/training-group.record');
      const { toHomeTrainingCardItem } = await import('../app/league/home/home-cards.rules');
      const { homeTexts } = await import('../app/i18n/home.texts');
      const { homePageTexts } = await import('../app/league/home/home-cards.texts');
      const group = mapTrainingGroup('g', {
        ...{
          clubId: 'c',
          coachId: 'rui',
          name: 'Turma',
          status: 'open',
          level: 'all',
          capacity: 4,
          durationMinutes: 60,
        },
        ...{ startDate: '2026-01-01', weeklySlots: [{ id: 's', weekday: 5, startTime: '19:00' }] },
      })!;
      const nextAt = (time: string) => {
        const [next] = getUpcomingTrainingSessions(group, { now: atHour(time) });
        const words = { language: 'pt-PT', shared: homeTexts['pt-PT'], page: homePageTexts['pt-PT'] } as const;
        return toHomeTrainingCardItem(next!, undefined, words).slotPrimary;
      };
      expect(['18:59', '19:01'].map(nextAt)).toEqual(['sexta, 03/07 · 19:00', 'sexta, 10/07 · 19:00']);
    });

    it('starts and ends a league match at its scheduled local times', async () => {
      const { aMatch } = await import('../app/core/data/matches/match.fixture');
      const { isMatchReadyForResult } = await import('../app/domain/matches/match-time.rules');
      const { getRosterLockState } = await import('../app/domain/season-changes/season-roster.rules');
      const { getOverdueMatchStatus } = await import('../app/league/match-detail/match-status.rules');
      const { slotLabelOf } = await import('../app/domain/matches/match-words.rules');
      const { aSeason } = await import('../app/core/data/competition/season.fixture');
      const match = aMatch({
        ...{
          scheduledDate: written.date,
          scheduledStartTime: written.time,
          scheduledEndTime: '20:30',
          score: undefined,
        },
        ...{ status: 'scheduled', workflowMeta: undefined },
      });
      expect(slotLabelOf(match, 'pt-PT', { date: '', time: '' })).toBe('sexta, 03/07 · 19:00 - 20:30');
      const at = (time: string) => [
        getRosterLockState(aSeason({ rosterLockedAt: undefined }), [match], atHour(time).toISOString()).locked,
        isMatchReadyForResult(match, atHour(time)),
        getOverdueMatchStatus(match, 'pt-PT', atHour(time).getTime()) !== null,
      ];
      expect(['18:59', '19:01', '20:31'].map(at)).toEqual([
        [false, false, false],
        [true, false, false],
        [true, true, true],
      ]);
    });
  },
);
