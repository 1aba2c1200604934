import { Injector, runInInjectionContext } from '@angular/core';

import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import { addDays } from '../../../core/tools/calendar.rules';
import { clock } from '../../../core/tools/clock';
import { CodedError } from '../../../core/connection/failure.rules';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { KeptInputService } from '../../../core/session/kept-input';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../../domain/matches/match.service';
import { ActionMessagesService } from '../../shared/action-messages.service';
import { matchesSeasonTopic } from '../matches-season.topic';
import { calendarTopic, type CalendarTopic } from './calendar.topic';

openWorld();

const seasonId = 'liga-noturna-season-1';
const firstMatch = `matches/${seasonId}-division-1-round-1-match-1`;

let olga: Injector;
let calendar: CalendarTopic;

async function allIn(collection: string) {
  const found = await hook<{ data: { seasonId?: string; courtName?: string } }[]>('GET', `collections/${collection}`);
  return found.map(({ data }) => data).filter((data) => data.seasonId === seasonId);
}
const storedIn = async (collection: string) => (await allIn(collection)).length;

async function start(): Promise<string | null> {
  calendar.openCalendarInitializationModal();
  await calendar.startLeagueCalendar();
  return calendar.calendarInitializationError();
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  olga = await openPlayer('olga');
  const leagues = olga.get(LeagueContextService);
  leagues.setAvailableLeagues(await olga.get(FirebaseReadService).getAccessibleLeagues('olga'));
  leagues.selectLeague(leagues.getLeagueById('liga-noturna')!);
  await olga.get(LeagueDataSyncService).ensureActiveSeasonOverviewFresh('liga-noturna');
  const dashboard = Injector.create({ providers: [ActionMessagesService], parent: olga });
  calendar = runInInjectionContext(dashboard, () => calendarTopic(matchesSeasonTopic()));
});

describe('start of a season', () => {
  it('warns about matches today or tomorrow', async () => {
    calendar.openCalendarInitializationModal();
    await expect.poll(calendar.matchCount).toBeGreaterThan(0);
    const { preferredDays } = calendar.calendarDraft();
    [0, 1, 2, 3, 4, 5, 6].filter((day) => !preferredDays.includes(day)).forEach(calendar.toggleCalendarPreferredDay);
    const countFrom = (days: number) => {
      calendar.updateCalendarDraftStartDate(addDays(clock.today(), days));
      return calendar.soonMatchCount();
    };
    expect([countFrom(1), countFrom(2)]).toEqual([2, 0]);
    expect(calendar.firstMatches()).toMatch(/sexta, .* 19:00/);
  });

  it('keeps the changed settings until the admin discards them', () => {
    const startTime = () => {
      calendar.closeCalendarInitializationModal();
      calendar.openCalendarInitializationModal();
      return calendar.calendarDraft().startTime;
    };
    calendar.openCalendarInitializationModal();
    calendar.updateCalendarDraftStartTime('21:15');
    expect(startTime()).toBe('21:15');
    calendar.discardSettings();
    expect(startTime()).toBe('19:00');
  });

  it('counts matches that clash with another league of the club, and avoids its courts', async () => {
    // Ana, Bruno, Carla and Duarte play in both leagues.
    const summer = (await hook<{ id: string; data: object }[]>('GET', 'collections/matches')).find(({ id }) =>
      id.startsWith('liga-de-verao-season-1-division-1'),
    )!;
    calendar.openCalendarInitializationModal();
    /** Takes a court on every evening of the season. */
    const take = async (courtName: string, name: string) => {
      const evening = { scheduledStartTime: '19:00', scheduledEndTime: '23:59', status: 'scheduled', courtName };
      for (let day = 0; day < 40; day++) {
        const data = { ...summer.data, ...evening, scheduledDate: addDays(clock.today(), day) };
        await hook('PUT', `documents/matches/${summer.id}-${name}-${day}`, data);
      }
    };
    const [first, second] = calendar.activeCourtNamesForCalendar();
    await take(first!, 'one');
    await take(second!, 'two');
    calendar.openCalendarInitializationModal();
    await expect.poll(calendar.crowdedMatchCount).toBe(6);
    // Matches without a court are only played once an admin has scheduled them.
    calendar.updateCalendarDraftStartDate(addDays(clock.today(), 1));
    expect([calendar.crowdedMatchCount(), calendar.soonMatchCount()]).toEqual([6, 0]);
    await take('Outro campo', 'two');
    calendar.openCalendarInitializationModal();
    await expect.poll(calendar.crowdedMatchCount).toBe(3);
    // An update of the league keeps the count.
    const leagues = olga.get(LeagueContextService);
    leagues.updateLeague({ ...leagues.selectedLeague()! });
    expect(calendar.crowdedMatchCount()).toBe(3);
  });

  it('stores nothing when it is refused, and succeeds on a retry', async () => {
    calendar.toggleCalendarDraftFlag('keepDivisionSameSlot');
    expect(olga.get(KeptInputService).names()).toHaveLength(1);
    await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
    expect(await start()).toContain('guardar os jogos da época por falta de permissões');
    expect([await storedIn('rounds'), await storedIn('matches')]).toEqual([0, 0]);

    const data = olga.get(FirebaseDataService);
    const { startSeason } = data;
    vi.spyOn(data, 'startSeason').mockImplementationOnce(async (wanted) => {
      await startSeason(wanted);
      throw new CodedError('unavailable');
    });
    expect(await start()).toContain('por falha de ligação');
    // The dialog is unchanged, so the retry recognises the stored season as its own.
    await calendar.startLeagueCalendar();
    expect(calendar.calendarInitializationError()).toBeNull();
    expect([await storedIn('rounds'), await storedIn('matches')]).toEqual([6, 6]);
    // A sign-out doesn't ask about the settings of a season that has started.
    expect(olga.get(KeptInputService).names()).toEqual([]);
    const [, second] = calendar.activeCourtNamesForCalendar();
    // The players of the first division are busy in the other league every evening.
    expect((await allIn('matches')).map(({ courtName }) => courtName)).toEqual(['', '', '', second, second, second]);
    const season = await hook<{ data: object }>('GET', `documents/seasons/${seasonId}`);
    expect(season.data).toMatchObject({ name: 'Época 1', status: 'active', rosterLockedByUserId: 'olga' });
    const league = await hook<{ data: object }>('GET', 'documents/leagues/liga-noturna');
    expect(league.data).toMatchObject({ name: 'Liga Noturna', structureSettings: { divisionsCount: 2 } });
  });

  it('never overwrites a running season, even if the device has stale data', async () => {
    const match = await hook<{ data: object }>('GET', `documents/${firstMatch}`);
    await hook('PUT', `documents/${firstMatch}`, { ...match.data, status: 'submitted' });
    const forget = () => olga.get(MatchService).setSeasonMatches(seasonId, []);

    forget();
    expect(await start()).toContain('Esta época já tem jogos criados.');
    forget();
    expect(await start()).toBe(
      'Esta época já tem jogos criados. Usa as ferramentas de gestão para ajustar jogos existentes.',
    );
    expect((await hook<{ data: object }>('GET', `documents/${firstMatch}`)).data).toMatchObject({
      status: 'submitted',
    });
  });
});
