import { computed, inject, signal, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { Season } from '../../../core/data/competition/season.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { League } from '../../../core/data/leagues/league.record';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { nowText, todayText } from '../../../core/tools/time';
import { injectBaseChannels } from '../../../domain/chat/channels/base-channels';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../../domain/matches/match.service';
import { RoundService } from '../../../domain/matches/round.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import type { DashboardFeedbackTopic } from '../dashboard-feedback.topic';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import { buildCalendarDraftScheduling, calendarDraftTopic } from './calendar-draft.topic';
import {
  buildCalendarInitializationIssues,
  calendarStarted,
  getCalendarActiveMembersForDivision,
} from './calendar-issues.rules';
import { runCalendarInitializationStep } from './calendar-start.rules';
import { buildCalendarForSeason, getActiveCalendarCourtNames, type SeasonCalendar } from './season-calendar.rules';

/** How far the start has come. */
export interface CalendarProgress {
  readonly step: 1 | 2 | 3;
  readonly text: string;
}

export type CalendarTopic = ReturnType<typeof calendarTopic>;

/** From complete rosters to a running season. */
export function calendarTopic(season: MatchesSeasonTopic, feedback: DashboardFeedbackTopic) {
  const isConfigured = inject(FirebaseReadService).isConfigured();
  const data = injectDataService();
  const leagues = inject(LeagueContextService);
  const leagueData = inject(LeagueDataSyncService);
  const seasons = inject(SeasonContextService);
  const members = inject(DivisionMembershipService);
  const rounds = inject(RoundService);
  const matches = inject(MatchService);
  const rosters = inject(SeasonRosterService);
  const prepareBaseChannels = injectBaseChannels();
  const { selectedLeague, activeSeason, activeSeasonDivisions, hasCalendarStarted } = season;

  const draft = calendarDraftTopic();
  const calendarInitializationOpen = signal(false);
  const calendarInitializationError = signal<string | null>(null);
  const calendarProgress = signal<CalendarProgress | undefined>(undefined);
  const calendarInitializationBusy = computed(() => calendarProgress() !== undefined);

  const calendarInitializationIssues = computed(() =>
    buildCalendarInitializationIssues({
      league: selectedLeague(),
      season: activeSeason(),
      hasCalendarStarted: hasCalendarStarted(),
      rosters: activeSeasonDivisions().map((division) => ({
        division,
        members: members.getMembersForDivision(division.id),
      })),
      startDate: draft.calendarDraft().startDate,
      today: todayText(),
    }),
  );
  const refuseWithIssues = (): void => {
    const [first] = untracked(calendarInitializationIssues);
    if (first) throw new Error(`Não é possível iniciar a calendarização: ${first.body}`);
  };

  function openCalendarInitializationModal(): void {
    const league = selectedLeague();
    if (!league) {
      calendarInitializationError.set('Seleciona uma liga antes de iniciar a calendarização.');
      return;
    }
    draft.startFrom(league.structureSettings.scheduling, activeSeason()?.startDate);
    calendarInitializationError.set(null);
    calendarInitializationOpen.set(true);
  }

  /** What this device knows may be old: nothing is written over a season that others have started. */
  async function readSeason(): Promise<void> {
    const divisions = untracked(activeSeasonDivisions);
    await Promise.all(divisions.map(({ id }) => leagueData.ensureDivisionFresh(id, { force: true })));
    const [error] = untracked(() =>
      divisions
        .flatMap(({ id }) => [matches.getErrorForDivision(id), members.getErrorForDivision(id)])
        .filter((problem) => problem !== undefined),
    );
    if (error) throw new Error(error);
  }

  function generate(league: League, { id, startDate }: Season): SeasonCalendar {
    const divisions = untracked(activeSeasonDivisions).map((division) => ({
      division,
      players: getCalendarActiveMembersForDivision(untracked(() => members.getMembersForDivision(division.id))),
    }));
    const calendar = buildCalendarForSeason({ id, startDate }, divisions, league.structureSettings);
    if (calendar.matches.length === 0) {
      throw new Error('Não foi possível gerar jogos para as divisões configuradas.');
    }
    return calendar;
  }

  const store = (league: League, locked: Season, calendar: SeasonCalendar, setupUpdatedAt: string) =>
    runCalendarInitializationStep('guardar os jogos da época', async () =>
      (await data()).startSeason({
        leagueId: league.id,
        setupStatus: league.setupStatus,
        setupUpdatedAt,
        scheduling: league.structureSettings.scheduling,
        season: locked,
        ...calendar,
      }),
    );

  async function start(league: League, running: Season): Promise<void> {
    refuseWithIssues();
    calendarProgress.set({ step: 1, text: 'A verificar os plantéis e os jogos da época…' });
    if (isConfigured) await readSeason();
    refuseWithIssues();
    const locked = rosters.buildRosterLock(running);

    const { structureSettings } = league;
    const scheduling = buildCalendarDraftScheduling(structureSettings.scheduling, draft.calendarDraft());
    const setupUpdatedAt = nowText();
    const ready: League = {
      ...league,
      setupStatus: league.setupStatus === 'active' ? 'active' : 'calendar_ready',
      setupUpdatedAt,
      dataMode: 'real',
      structureSettings: { ...structureSettings, scheduling },
    };
    const calendar = generate(ready, running);
    const counts = `${calendar.rounds.length} jornada(s), ${calendar.matches.length} jogo(s)`;
    calendarProgress.set({ step: 2, text: `A guardar ${counts}…` });
    if (isConfigured && !(await store(ready, locked, calendar, setupUpdatedAt))) throw new Error(calendarStarted);

    seasons.upsertSeason(locked);
    leagues.updateLeague(ready);
    rounds.setSeasonRounds(running.id, calendar.rounds);
    matches.setSeasonMatches(running.id, calendar.matches);
    calendarProgress.set({ step: 3, text: 'A criar os canais das divisões…' });
    const hasChannels = await prepareBaseChannels([ready], 'pt-PT').then(
      () => true,
      () => false,
    );
    calendarInitializationOpen.set(false);
    feedback.setMatchMessage(
      hasChannels
        ? `Calendarização iniciada: ${counts} e canais das divisões criados.`
        : `Calendarização iniciada: ${counts.replace(', ', ' e ')} criados. Os canais serão reparados ao abrir o Chat.`,
    );
  }

  async function startLeagueCalendar(): Promise<void> {
    if (calendarInitializationBusy()) return;
    const [league, running] = [selectedLeague(), activeSeason()];
    calendarInitializationError.set(null);
    if (!league || !running) {
      calendarInitializationError.set('Não existe uma época ativa para calendarizar.');
      return;
    }
    try {
      await start(league, running);
    } catch (error) {
      calendarInitializationError.set(failureText(error, 'Erro ao iniciar calendarização.'));
    } finally {
      calendarProgress.set(undefined);
    }
  }

  return {
    ...draft,
    calendarMinimumStartDate: todayText(),
    activeCourtNamesForCalendar: computed(() => {
      const league = selectedLeague();
      return league ? getActiveCalendarCourtNames(league.structureSettings) : [];
    }),
    calendarInitializationIssues,
    canStartCalendarInitialization: computed(
      () => calendarInitializationIssues().length === 0 && !calendarInitializationBusy(),
    ),
    calendarInitializationOpen: calendarInitializationOpen.asReadonly(),
    calendarInitializationBusy,
    calendarProgress: calendarProgress.asReadonly(),
    calendarInitializationError: calendarInitializationError.asReadonly(),
    openCalendarInitializationModal,
    closeCalendarInitializationModal(): void {
      if (!calendarInitializationBusy()) calendarInitializationOpen.set(false);
    },
    startLeagueCalendar,
    forgetCalendarError: () => calendarInitializationError.set(null),
  };
}
