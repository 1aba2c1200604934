import { computed, inject, linkedSignal, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { beforeWrite } from '../../../core/connection/patience';
import { Refusal } from '../../../core/connection/refusal';
import type { Season } from '../../../core/data/competition/season.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { allOf, failureOf } from '../../../core/data/live-records';
import type { League } from '../../../core/data/leagues/league.record';
import { fitsForm, keptInput } from '../../../core/session/kept-input';
import { addDays } from '../../../core/tools/calendar.rules';
import { clock } from '../../../core/tools/clock';
import { nowText } from '../../../core/tools/time';
import { injectBaseChannels } from '../../../domain/chat/channels/base-channels';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { injectClubEngagements } from '../../../domain/matches/club-engagements';
import type { Engagement } from '../../../domain/matches/engagements.rules';
import { isScheduledMatch, isUnscheduledMatch } from '../../../domain/matches/match-attention.rules';
import { MatchService } from '../../../domain/matches/match.service';
import { RoundService } from '../../../domain/matches/round.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { AppLanguageService } from '../../../core/language/app-language.service';
import { shortDateText } from '../../../core/language/date-format';
import { ActionMessagesService } from '../../shared/action-messages.service';
import { leagueSizeTexts } from '../../shared/league-size.texts';
import { repeatedPartners } from '../../shared/repeated-partners.texts';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import {
  buildCalendarDraftScheduling,
  calendarDraftTopic,
  usualDraft,
  type CalendarChoice,
} from './calendar-draft.topic';
import { buildCalendarInitializationIssues, getCalendarActiveMembersForDivision } from './calendar-issues.rules';
import { calendarIssueTexts } from './calendar-issues.texts';
import { calendarTexts } from './calendar.texts';
import { runCalendarInitializationStep } from './calendar-start.rules';
import {
  buildCalendarForSeason,
  countLaterStarts,
  getActiveCalendarCourtNames,
  type SeasonCalendar,
} from './season-calendar.rules';

export interface CalendarProgress {
  readonly step: 1 | 2 | 3;
  readonly text: string;
}

export type CalendarTopic = ReturnType<typeof calendarTopic>;

/** Generates the calendar of a season with complete rosters, and starts the season. */
export function calendarTopic(season: MatchesSeasonTopic) {
  const backend = inject(FirebaseReadService);
  const data = injectDataService();
  const leagueData = inject(LeagueDataSyncService);
  const seasons = inject(SeasonContextService);
  const members = inject(DivisionMembershipService);
  const rounds = inject(RoundService);
  const matches = inject(MatchService);
  const rosters = inject(SeasonRosterService);
  const readEngagements = injectClubEngagements();
  const { showResult } = inject(ActionMessagesService);
  const prepareBaseChannels = injectBaseChannels();
  const { language } = inject(AppLanguageService);
  const texts = () => calendarTexts[language()];
  const { selectedLeague, activeSeason, activeSeasonDivisions, activeSeasonMatches, hasCalendarStarted } = season;

  const leagueId = computed(() => selectedLeague()?.id);
  /** The changed settings last until the admin starts the season. */
  const kept = keptInput<CalendarChoice>(
    () => `calendar ${leagueId()} ${activeSeason()?.id}`,
    ({ chosen }) => fitsForm(chosen, usualDraft()),
  );
  const draft = calendarDraftTopic(kept);
  const calendarInitializationOpen = signal(false);
  const calendarInitializationError = signal<string | null>(null);
  const calendarProgress = signal<CalendarProgress | undefined>(undefined);
  const { busy: calendarInitializationBusy, run } = oneAtATime(calendarInitializationError);
  /** The id of an attempt to start the season. A retry with the same settings has the same id. */
  const startId = linkedSignal({ source: draft.chosen, computation: () => nowText() });
  /** The id of an attempt whose answer was lost. It may have stored the season's matches. */
  const unansweredStart = signal<string | undefined>(undefined);

  /** Matches of the club's other leagues, whose courts and players are taken. Reset when another league is selected. */
  const taken = linkedSignal<string | undefined, readonly Engagement[] | undefined>({
    source: leagueId,
    computation: () => undefined,
  });
  async function readTaken(league: League): Promise<void> {
    const found = await readEngagements(league, { day: clock.today(), andLater: true, without: league });
    if (untracked(selectedLeague)?.id === league.id) taken.set(found);
  }

  const calendarInitializationIssues = computed(() =>
    buildCalendarInitializationIssues({
      league: selectedLeague(),
      season: activeSeason(),
      hasCalendarStarted: hasCalendarStarted() && unansweredStart() !== startId(),
      rosters: activeSeasonDivisions().map((division) => ({
        division,
        members: members.getMembersForDivision(division.id),
      })),
      startDate: draft.calendarDraft().startDate,
      today: clock.today(),
      language: language(),
    }),
  );
  const refuseWithIssues = (): void => {
    const [first] = untracked(calendarInitializationIssues);
    if (first) throw new Refusal(calendarTexts, 'notReady', first.body);
  };

  function openCalendarInitializationModal(): void {
    const league = selectedLeague();
    if (!league) {
      calendarInitializationError.set(texts().noLeague);
      return;
    }
    draft.startFrom(league.structureSettings.scheduling, activeSeason()?.startDate);
    calendarInitializationError.set(null);
    calendarInitializationOpen.set(true);
    // Ignore a failure here: `start` reads these matches again, and reports the error.
    void readTaken(league).catch(() => taken.update((known = []) => known));
  }

  /** Reads the divisions again: cached data may be stale, and another admin may have started the season. */
  async function readSeason(): Promise<void> {
    const divisions = untracked(activeSeasonDivisions);
    await Promise.all(divisions.map(({ id }) => leagueData.ensureDivisionFresh(id, { force: true })));
    const error = untracked(() =>
      failureOf(
        allOf<unknown>(divisions.flatMap(({ id }) => [matches.answerForDivision(id), members.answerForDivision(id)])),
      ),
    );
    if (error) throw new Error(error);
  }

  const divisionPlayers = computed(() =>
    activeSeasonDivisions().map((division) => ({
      division,
      players: getCalendarActiveMembersForDivision(members.getMembersForDivision(division.id)),
    })),
  );
  const draftScheduling = ({ structureSettings }: League) =>
    buildCalendarDraftScheduling(structureSettings.scheduling, draft.calendarDraft());

  /** When the matches are, and how many of them the dialog warns about. */
  const planned = computed(() => {
    const [league, running, others] = [selectedLeague(), activeSeason(), taken()];
    const isReady = calendarInitializationOpen() && calendarInitializationIssues().length === 0;
    if (!isReady || !league || !running || !others) return { starts: [], all: 0, soon: 0, crowded: 0, later: 0 };
    const settings = { ...league.structureSettings, scheduling: draftScheduling(league) };
    const calendar = buildCalendarForSeason(running, divisionPlayers(), settings, others);
    const usual = buildCalendarForSeason(running, divisionPlayers(), settings);
    const tomorrow = addDays(clock.today(), 1);
    const scheduled = calendar.matches.filter(isScheduledMatch);
    return {
      starts: scheduled.map(({ scheduledDate, scheduledStartTime }) => `${scheduledDate}T${scheduledStartTime}`).sort(),
      all: calendar.matches.length,
      soon: scheduled.filter(({ scheduledDate }) => scheduledDate! <= tomorrow).length,
      crowded: calendar.matches.filter(isUnscheduledMatch).length,
      later: countLaterStarts(calendar, usual, settings.scheduling),
    };
  });

  function generate(league: League, { id, startDate }: Season): SeasonCalendar {
    const players = untracked(divisionPlayers);
    const calendar = buildCalendarForSeason({ id, startDate }, players, league.structureSettings, untracked(taken));
    if (calendar.matches.length === 0) throw new Refusal(calendarTexts, 'noMatches');
    return calendar;
  }

  /** Stores the calendar and starts the season. Returns false if another admin has already started the season. */
  async function store(league: League, locked: Season, calendar: SeasonCalendar, setupUpdatedAt: string) {
    const players = untracked(activeSeasonDivisions).flatMap(({ id }) =>
      getCalendarActiveMembersForDivision(untracked(() => members.getMembersForDivision(id))),
    );
    const { startSeason } = await data();
    unansweredStart.set(setupUpdatedAt);
    const isOurs = await runCalendarInitializationStep(() =>
      startSeason({
        leagueId: league.id,
        setupStatus: league.setupStatus,
        setupUpdatedAt,
        settings: league.structureSettings,
        season: locked,
        players,
        ...calendar,
      }),
    );
    unansweredStart.set(undefined);
    return isOurs;
  }

  /** Returns the stored league if an earlier attempt has succeeded, although its answer was lost. */
  async function findOwnStart(league: League): Promise<League | undefined> {
    if (untracked(unansweredStart) !== untracked(startId)) return undefined;
    const stored = await beforeWrite(backend.getLeagueById(league.id));
    return stored?.setupUpdatedAt === untracked(startId) ? stored : undefined;
  }

  async function start(league: League, running: Season): Promise<string> {
    refuseWithIssues();
    calendarProgress.set({ step: 1, text: texts().checking });
    await beforeWrite(Promise.all([readSeason(), readTaken(league)]));
    const started = await findOwnStart(league);
    if (started) {
      await beforeWrite(seasons.refreshLeagueSeasons(league.id));
      const ownRounds = untracked(activeSeasonDivisions).flatMap(({ id }) => rounds.getRoundsForDivision(id));
      return conclude(started, ownRounds.length, untracked(activeSeasonMatches).length);
    }
    unansweredStart.set(undefined);
    refuseWithIssues();
    const locked = rosters.buildRosterLock(running);

    const { structureSettings } = league;
    const scheduling = draftScheduling(league);
    const setupUpdatedAt = startId();
    const ready: League = {
      ...league,
      setupStatus: league.setupStatus === 'active' ? 'active' : 'calendar_ready',
      setupUpdatedAt,
      dataMode: 'real',
      structureSettings: { ...structureSettings, scheduling },
    };
    const calendar = generate(ready, running);
    calendarProgress.set({ step: 2, text: texts().storing(calendar.rounds.length, calendar.matches.length) });
    if (!(await store(ready, locked, calendar, setupUpdatedAt))) {
      await beforeWrite(Promise.all([readSeason(), seasons.refreshLeagueSeasons(league.id)]));
      throw new Refusal(calendarIssueTexts, 'hasMatches');
    }

    return conclude(ready, calendar.rounds.length, calendar.matches.length);
  }

  async function conclude(ready: League, roundCount: number, matchCount: number): Promise<string> {
    unansweredStart.set(undefined);
    calendarProgress.set({ step: 3, text: texts().channels });
    const hasChannels = await prepareBaseChannels([ready], 'pt-PT').catch(() => false);
    const { started, startedWithoutChats } = texts();
    return (hasChannels ? started : startedWithoutChats)(roundCount, matchCount);
  }

  async function startLeagueCalendar(): Promise<void> {
    if (calendarInitializationBusy()) return;
    const [league, running] = [selectedLeague(), activeSeason()];
    calendarInitializationError.set(null);
    if (!league || !running) {
      calendarInitializationError.set(texts().noSeason);
      return;
    }
    // Another league may be selected at the end.
    const settings = kept();
    const message = await run(() => start(league, running), texts().notStarted);
    if (!message) return;
    calendarInitializationOpen.set(false);
    settings.set(undefined);
    showResult({ message });
  }

  return {
    ...draft,
    /** The name of the league, or "" if the club has only one. */
    leagueName: computed(() => (season.shouldShowMatchesLeagueTabs() ? (selectedLeague()?.name ?? '') : '')),
    calendarMinimumStartDate: clock.today,
    activeCourtNamesForCalendar: computed(() => {
      const league = selectedLeague();
      return league ? getActiveCalendarCourtNames(league.structureSettings) : [];
    }),
    calendarInitializationIssues,
    plannedRounds: computed(() => {
      const settings = selectedLeague()?.structureSettings;
      return settings && leagueSizeTexts[language()].plannedRounds(settings.roundsPerSeason);
    }),
    repeatedPartners: computed(() => {
      const settings = selectedLeague()?.structureSettings;
      const edited = activeSeason()?.rosterLockedAt ? 'never' : 'elsewhere';
      return settings && repeatedPartners(settings, language(), edited);
    }),
    /** The first matches can be on a later day than the chosen one, and some of them later in the evening. */
    firstMatches: computed(() => {
      const { starts } = planned();
      const [first = ''] = starts;
      const hours = starts.filter((start) => start.slice(0, 10) === first.slice(0, 10)).map((start) => start.slice(11));
      return first && texts().first(shortDateText(new Date(first), language()), [...new Set(hours)].join(', '));
    }),
    /** How many matches are today or tomorrow, so that players may hear of them too late. */
    soonMatchCount: computed(() => planned().soon),
    /** How many matches would have no court, because the selected days are full. */
    crowdedMatchCount: computed(() => planned().crowded),
    matchCount: computed(() => planned().all),
    /** How many matches start later than usual, because other leagues have taken the courts or players. */
    laterMatchCount: computed(() => planned().later),
    canStartCalendarInitialization: computed(
      () => calendarInitializationIssues().length === 0 && !calendarInitializationBusy(),
    ),
    calendarInitializationOpen: calendarInitializationOpen.asReadonly(),
    calendarInitializationBusy,
    calendarProgress: computed(() => (calendarInitializationBusy() ? calendarProgress() : undefined)),
    calendarInitializationError: calendarInitializationError.asReadonly(),
    openCalendarInitializationModal,
    closeCalendarInitializationModal(): void {
      if (!calendarInitializationBusy()) calendarInitializationOpen.set(false);
    },
    hasChangedSettings: computed(() => kept()() !== undefined),
    discardSettings: () => kept().set(undefined),
    startLeagueCalendar,
    forgetCalendarError: () => calendarInitializationError.set(null),
  };
}
