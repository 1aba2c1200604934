import { computed, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { beforeWrite } from '../../core/connection/patience';
import { injectDataService } from '../../core/data/lazy-data-service';
import { failureOf } from '../../core/data/live-records';
import type { OpenedSeason } from '../../core/data/competition/league-structure.writes';
import type { Season } from '../../core/data/competition/season.record';
import { takenPlaces, takesPlace } from '../../core/data/competition/taken-places.rules';
import type { League } from '../../core/data/leagues/league.record';
import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { clock } from '../../core/tools/clock';
import { nowText } from '../../core/tools/time';
import { isSameSize, resizedDivisions } from '../../domain/season-changes/league-size.rules';
import { DivisionService } from '../../domain/divisions/division.service';
import { SeasonRosterService } from '../../domain/season-changes/season-roster.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { DashboardRightsService } from '../shared/dashboard-rights.service';
import { leagueSizeTexts, playersWho } from '../shared/league-size.texts';
import { daysMissing } from '../shared/weekdays.texts';
import {
  buildUpdatedDivisionsForSeason,
  haveSameCalendar,
  haveSameRules,
  withPlannedStructure,
  withStructureAtOnce,
  withStructureInForce,
  type StructureEdits,
} from './structure-changes.rules';
import { cloneStructureSettings, startDateOr, withScheduling } from './structure-edits.rules';
import type { StructureLeagueTopic } from './structure-league.topic';
import type { StructureTexts } from './structure.texts';
import type { WorkingCopyTopic } from './working-copy.topic';

export type StructureSaveTopic = ReturnType<typeof structureSaveTopic>;

/**
 * Stores the edited rules for the next season, or at once if there are no matches. With locked rosters, only courts and
 * scheduling apply at once. Creates a missing season.
 */
export function structureSaveTopic(
  league: StructureLeagueTopic,
  copy: WorkingCopyTopic,
  texts: Signal<StructureTexts>,
) {
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const rosters = inject(SeasonRosterService);
  const { language } = inject(AppLanguageService);
  const rights = inject(DashboardRightsService);
  const dataService = injectDataService();

  const { busy: saving, run } = oneAtATime(copy.error, () => league.selectedLeague()?.id);
  /** The question in the open dialog, and the stored rules then. The season and the rules may change before the answer. */
  const question = signal<{ readonly when: 'at once' | 'next season'; readonly rules: LeagueStructureSettings } | null>(
    null,
  );
  /** The time stored with a save. A retry with the same rules uses the same time, to recognize its own earlier save. */
  const decidedAt = linkedSignal({ source: copy.currentStructureSettings, computation: () => nowText() });
  const canSaveStructure = computed(
    () => !saving() && (copy.hasStructureChanges() || (!league.hasActiveSeason() && copy.structureNeedsBootstrap())),
  );

  /** What a save changes in a season without matches: the new divisions, and the players who leave theirs. */
  const shape = computed(() => {
    const season = league.activeSeason();
    if (!season || !league.takesRulesAtOnce()) return undefined;
    const known = league.activeDivisions();
    const settings = copy.currentStructureSettings();
    const planned = buildUpdatedDivisionsForSeason(season.id, settings, known, texts().divisionName);
    const present = known.map(({ id }) => takenPlaces(league.placesOf(id)));
    const before = copy.baseline();
    const next = isSameSize(settings, before) ? present : resizedDivisions(present, before, settings);
    const places = known.flatMap(({ id }, index) =>
      league.placesOf(id).map((seen) => {
        // Disabled players take no place, and remain in their division.
        const order = takesPlace(seen) ? next.findIndex((players) => players.includes(seen)) : index;
        return { seen, divisionId: planned[order]?.id };
      }),
    );
    const moves = places.filter(({ seen, divisionId }) => divisionId !== seen.divisionId);
    return { season, divisions: planned, moves };
  });
  /** Names the players who change their division with a save, or become substitutes. */
  function named(change: 'moving' | 'leaving'): string {
    const moves = shape()?.moves.filter(({ divisionId }) => !divisionId === (change === 'leaving')) ?? [];
    const players = moves.map(({ seen }) => seen).filter(({ leagueStatus }) => leagueStatus === 'active');
    return playersWho(change, players, language());
  }
  const appliesAtOnce = computed(() => shape() !== undefined && copy.hasDeferredStructureChanges());
  const askedNow = () => (appliesAtOnce() ? 'at once' : 'next season');
  const mayApplyAtOnce = computed(() => shape()?.moves.length === 0 || rights.canMovePlayers());
  const consequences = computed((): readonly string[] => {
    const [words, sizes] = [texts().atOnce, leagueSizeTexts[language()]];
    const [from, to] = [copy.baseline(), copy.currentStructureSettings()];
    return [
      words.consequences,
      isSameSize(from, to)
        ? ''
        : `${words.resized(sizes.size(from), sizes.size(to))} ${sizes.plannedRounds(to.roundsPerSeason)}`,
      named('moving'),
      named('leaving'),
      copy.hasPendingNextSeasonStructure() ? words.plansGo : '',
    ].filter(Boolean);
  });

  /** Reads the current season and its divisions. Throws if they can't be read or if the season has changed. */
  async function readSeason(leagueId: string) {
    const before = untracked(league.activeSeason);
    await seasons.refreshLeagueSeasons(leagueId);
    const seasonsFailure = untracked(() => failureOf(seasons.answerForLeague(leagueId)));
    if (seasonsFailure) throw new Error(seasonsFailure);
    const season = untracked(() => seasons.getActiveSeasonForLeague(leagueId));
    if (season?.id !== before?.id) throw new Error(texts().seasonChanged);
    if (!season) return undefined;
    await divisions.refreshSeasonDivisions(season.id);
    const divisionsFailure = untracked(() => failureOf(divisions.answerForSeason(season.id)));
    if (divisionsFailure) throw new Error(divisionsFailure);
    return season;
  }

  async function store(current: League, change: (stored: League) => League, opened?: OpenedSeason): Promise<League> {
    return (await dataService()).saveLeagueStructure(current.id, change, opened);
  }

  async function planForNextSeason(
    current: League,
    season: Season,
    edits: StructureEdits,
    before: LeagueStructureSettings,
    tablesChanged: boolean,
  ): Promise<string> {
    const withEdits = (stored: League): League => {
      // After a lost response, a retry finds its own earlier save.
      const known = [current.nextSeasonStructureSettingsUpdatedAt, edits.savedAt];
      const isShown = known.includes(stored.nextSeasonStructureSettingsUpdatedAt);
      if (edits.rulesChanged && !isShown) throw new Error(texts().rulesChanged);
      const isOwn = stored.setupUpdatedAt === edits.savedAt;
      const isSame = isOwn || haveSameCalendar(stored.structureSettings, before, clock.today());
      if (edits.calendarAtOnce && !isSame) throw new Error(texts().liveRulesChanged);
      return withPlannedStructure(stored, edits);
    };
    if (edits.calendarAtOnce) {
      await rosters.changeRulesBeforeMatches(season, withEdits);
      return edits.rulesChanged ? texts().calendarAtOnce.doneAndPlanned : texts().calendarAtOnce.done;
    }
    await store(current, withEdits);
    if (!edits.rulesChanged) return texts().shown;
    return tablesChanged ? texts().plannedAndShown : texts().planned;
  }

  async function applyAtOnce(
    edits: StructureEdits,
    wanted: NonNullable<ReturnType<typeof shape>>,
    before: LeagueStructureSettings,
  ): Promise<string> {
    const withRules = (stored: League): League => {
      // After a lost response, a retry finds its own earlier save.
      const isOwn = stored.setupUpdatedAt === edits.savedAt;
      const isSame = isOwn || haveSameRules(stored.structureSettings, before, clock.today());
      if (!isSame) throw new Error(texts().liveRulesChanged);
      return withStructureAtOnce(stored, edits);
    };
    await rosters.reshapeSeason(wanted.season, { ...wanted, withRules });
    return texts().atOnce.done(leagueSizeTexts[language()].size(edits.settings));
  }

  async function openFirstSeason(current: League, { settings, savedAt }: StructureEdits): Promise<string> {
    const season = seasons.planSeason(current.id, savedAt);
    const known = divisions.planDivisions(season.id, current.structureSettings);
    const opened = {
      season,
      divisions: buildUpdatedDivisionsForSeason(season.id, settings, known, texts().divisionName),
    };
    const changed = await store(current, (stored) => withStructureInForce(stored, settings, savedAt), opened);
    return texts().seasonCreated(changed.name, opened.divisions.length);
  }

  async function saveStructureSettings(before = copy.baseline()): Promise<void> {
    if (!canSaveStructure()) return;
    copy.clearStructureFeedback();
    const current = league.selectedLeague();
    if (!current) return copy.error.set('No selected league available for Structure & Rules save.');
    if (copy.isOvertaken()) return copy.error.set(texts().rulesChanged);

    const settings = cloneStructureSettings(copy.currentStructureSettings());
    const edits: StructureEdits = {
      settings: withScheduling(settings, { startDate: startDateOr(settings.scheduling.startDate, clock.today()) }),
      tablesBefore: copy.tablesBefore(),
      rulesChanged: copy.hasDeferredStructureChanges(),
      calendarAtOnce: copy.hasCalendarChanges(),
      entries: copy.entries(),
      savedAt: decidedAt(),
    };
    const tablesChanged = copy.hasTableRankingChanges();
    const wanted = appliesAtOnce() ? shape() : undefined;
    const save = async (): Promise<string> => {
      const season = await beforeWrite(readSeason(current.id));
      if (!season) return openFirstSeason(current, edits);
      const done = wanted
        ? await applyAtOnce(edits, wanted, before)
        : await planForNextSeason(current, season, edits, before, tablesChanged);
      return [league.leagueName(), done].filter(Boolean).join(' · ');
    };
    const message = await run(() => copy.save(save), 'Error saving Structure & Rules.');
    if (message) copy.message.set(message);
  }

  return {
    saving,
    leagueName: league.leagueName,
    deferralOpen: computed(() => question()?.when === 'next season'),
    atOnceOpen: computed(() => question()?.when === 'at once'),
    mayApplyAtOnce,
    consequences,
    canSaveStructure,
    structureSaveButtonLabel: computed(() => {
      if (saving()) return texts().structureSavingLabel;
      if (appliesAtOnce()) return texts().structureSaveChangesLabel;
      if (league.hasActiveSeason() && copy.hasDeferredStructureChanges()) return texts().saveForNextSeason;
      if (league.hasActiveSeason() && copy.hasTableRankingChanges() && !copy.hasCalendarChanges())
        return texts().saveTables;
      return texts().structureSaveChangesLabel;
    }),
    async requestSaveStructureSettings(): Promise<void> {
      if (!canSaveStructure()) return;
      // The app would read the usual days instead of none.
      const { preferredDaysOfWeek } = copy.currentStructureSettings().scheduling;
      if (preferredDaysOfWeek.length === 0) return copy.error.set(daysMissing[language()]);
      if (league.hasActiveSeason() && copy.hasDeferredStructureChanges())
        question.set({ when: askedNow(), rules: copy.baseline() });
      else await saveStructureSettings();
    },
    cancelDeferredStructureSave: (): void => question.set(null),
    async confirmDeferredStructureSave(): Promise<void> {
      const asked = question();
      if (saving() || !asked) return;
      question.set(null);
      if (asked.when === askedNow()) await saveStructureSettings(asked.rules);
      else copy.error.set(texts().seasonChanged);
    },
  };
}
