import { computed, inject, linkedSignal } from '@angular/core';

import { usualSettings, type LeagueNumber, type LeagueSwitch } from '../../core/data/leagues/league-settings';
import type {
  LeagueStructureSettings,
  LeagueTableRankingSettings,
} from '../../core/data/leagues/league-structure.record';
import { clock } from '../../core/tools/clock';
import { lastingEffect } from '../../core/tools/lasting-effect';
import { movementAfter, type LeagueFormat } from '../../domain/season-changes/league-size.rules';
import { SeasonTransitionService } from '../../domain/season-changes/season-transition.service';
import { keptInput } from '../../core/session/kept-input';
import { toggledDay } from '../shared/weekdays';
import { keptForm } from '../../shared/kept-form';
import {
  buildDivisionEntries,
  haveSameCalendar,
  haveSameDays,
  haveSameRules,
  haveSameTables,
  resizeEntries,
  withCalendarOf,
  type DivisionSchedulingEntry,
} from './structure-changes.rules';
import {
  addedCourt,
  addedRule,
  changedById,
  cloneStructureSettings,
  initialStructureSettings,
  mayRotatePartners,
  schedulingNumber,
  startDateOr,
  triggerOf,
  typedNumber,
  withoutCourt,
  withScheduling,
  withStructureNumber,
  type SchedulingNumberField,
} from './structure-edits.rules';
import type { StructureLeagueTopic } from './structure-league.topic';

const tableFlags = {
  wins: 'showWins',
  losses: 'showLosses',
  setDifference: 'showSetDifference',
  avatars: 'showAvatars',
} as const satisfies Record<string, keyof LeagueTableRankingSettings['classificationTable']>;
export type TableFlag = keyof typeof tableFlags;
export type SchedulingFlag =
  'autoGenerateOnSeasonStart' | 'keepDivisionSameSlot' | 'usePlayerAvailability' | 'avoidRepeatedPartners';

const typedText = (event: Event): string => (event.target as HTMLInputElement | HTMLTextAreaElement).value;

interface Resized {
  readonly kept: number;
  readonly added: readonly DivisionSchedulingEntry[];
}
/** The list of divisions without edits. */
const asStored: Resized = { kept: Infinity, added: [] };

export type WorkingCopyTopic = ReturnType<typeof workingCopyTopic>;

/** The rules of the league with unsaved edits. */
export function workingCopyTopic(league: StructureLeagueTopic, defaultCourtName: (number: number) => string) {
  const { selectedLeague, activeSeason, activeDivisions, takesRulesAtOnce, takesCalendarAtOnce } = league;
  const transitions = inject(SeasonTransitionService);

  const leagueId = computed(() => selectedLeague()?.id);
  /** The rules with the edits. The edits remain if a season starts or ends meanwhile. */
  const form = keptForm(
    (): LeagueStructureSettings => {
      const current = selectedLeague();
      if (!current) return initialStructureSettings(clock.today());
      const planned = activeSeason() && !takesRulesAtOnce() && current.nextSeasonStructureSettings;
      const live = cloneStructureSettings(current.structureSettings);
      const settings = planned ? cloneStructureSettings(planned) : live;
      const { tableRankingSettings } = live;
      return { ...(takesCalendarAtOnce() ? withCalendarOf(settings, live) : settings), tableRankingSettings };
    },
    () => `rules ${leagueId()}`,
    league.isLoaded,
  );
  const { value: draft, stored: baseline } = form;
  const message = linkedSignal<string | undefined, string | null>({ source: leagueId, computation: () => null });
  const error = linkedSignal<string | undefined, string | null>({ source: leagueId, computation: () => null });

  const baselineEntries = computed((): readonly DivisionSchedulingEntry[] => {
    const season = activeSeason();
    const planned = takesRulesAtOnce() ? undefined : selectedLeague()?.nextSeasonDivisionSchedulingPreferences;
    return season ? buildDivisionEntries(season.id, baseline(), activeDivisions(), planned) : [];
  });
  /** The edited list of divisions: the first `kept` of the loaded ones, followed by the new ones in `added`. */
  const resizing = keptInput<Resized>(
    () => `divisions ${leagueId()} ${activeSeason()?.id}`,
    ({ kept, added }) => typeof kept === 'number' && Array.isArray(added),
  );
  const resized = computed(() => resizing()() ?? asStored);
  const entries = computed(() => [...baselineEntries().slice(0, resized().kept), ...resized().added]);
  const areAsStored = (edited: readonly DivisionSchedulingEntry[]): boolean =>
    haveSameDays(edited, baselineEntries(), draft().scheduling.preferredDaysOfWeek);
  lastingEffect(() => {
    // As in `keptForm`, edits end once they are stored.
    if (resizing()() && league.isLoaded() && areAsStored(entries())) resizing().set(undefined);
  });

  function resizeFutureDivisionSchedulingPreferences(count: number): void {
    const season = activeSeason();
    if (!season) return;
    const kept = Math.min(resized().kept, baselineEntries().length, count);
    const all = resizeEntries(season.id, entries(), count, draft().scheduling.preferredDaysOfWeek);
    resizing().set(areAsStored(all) ? undefined : { kept, added: all.slice(kept) });
  }
  /** Brings back the divisions from before the user typed. Otherwise, half a number would remove some. */
  let undoTyping = (): void => undefined;

  function clearStructureFeedback(): void {
    message.set(null);
    error.set(null);
  }

  function edit(change: (settings: LeagueStructureSettings) => Partial<LeagueStructureSettings>): void {
    form.edit(change(draft()));
    clearStructureFeedback();
  }
  const toggleSwitch = (name: LeagueSwitch): void => edit((settings) => ({ [name]: !settings[name] }));
  const schedule = (change: (settings: LeagueStructureSettings) => Partial<LeagueStructureSettings['scheduling']>) =>
    edit((settings) => withScheduling(settings, change(settings)));

  /** Whether edited courts or scheduling apply to a season with locked rosters. */
  const hasCalendarChanges = computed(
    () => takesCalendarAtOnce() && !haveSameCalendar(draft(), baseline(), clock.today()),
  );
  const hasDeferredStructureChanges = computed(() => {
    const deferred = takesCalendarAtOnce() ? withCalendarOf(draft(), baseline()) : draft();
    return !haveSameRules(deferred, baseline(), clock.today()) || !areAsStored(entries());
  });
  const hasTableRankingChanges = computed(() => {
    const live = selectedLeague()?.structureSettings;
    return live !== undefined && !haveSameTables(draft(), live);
  });
  const hasStructureChanges = computed(
    () => hasDeferredStructureChanges() || hasCalendarChanges() || !haveSameTables(draft(), baseline()),
  );
  const structureNeedsBootstrap = computed(
    () =>
      league.seasonsAreRead() &&
      (!activeSeason() || (league.isCounted() && league.activeDivisionCount() !== draft().divisionsCount)),
  );

  return {
    currentStructureSettings: draft,
    /** The rules without the edits. */
    baseline,
    entries,
    message,
    error,
    /** The error. Null if nothing is left to save: then the save has succeeded, and only its response was lost. */
    shownError: computed(() => (hasStructureChanges() || structureNeedsBootstrap() ? error() : null)),
    clearStructureFeedback,
    /** The divisions of the next season with these rules. Undefined if they apply to the current season. */
    nextDivisions: computed(() => {
      const id = selectedLeague()?.id;
      return id && activeSeason() && !takesRulesAtOnce()
        ? transitions.previewNextSeason(id, draft())?.divisions
        : undefined;
    }),
    canAvoidRepeatedPartners: computed(() => mayRotatePartners(draft())),
    hasStructureChanges,
    hasDeferredStructureChanges,
    hasCalendarChanges,
    hasTableRankingChanges,
    tablesBefore: computed(() => baseline().tableRankingSettings),
    structureNeedsBootstrap,
    hasPendingNextSeasonStructure: computed(() => {
      const current = selectedLeague();
      return Boolean(current?.nextSeasonStructureSettings || current?.nextSeasonDivisionSchedulingPreferences?.length);
    }),
    /** Whether another admin has changed a rule that this user has edited, too. True only once. */
    isOvertaken: () => form.isAnyOvertaken(),
    /** Ends the edits of this league as soon as they are stored, even if another league is selected meanwhile. */
    async save<Result>(store: () => Promise<Result>): Promise<Result> {
      const divisions = resizing();
      const result = await form.save(store);
      divisions.set(undefined);
      return result;
    },
    discard(): void {
      form.discard();
      resizing().set(undefined);
      clearStructureFeedback();
    },

    updateStructureNumberField(field: LeagueNumber, event: Event): void {
      edit((settings) => withStructureNumber(settings, field, typedText(event)));
      if (field !== 'divisionsCount') return;
      undoTyping();
      resizeFutureDivisionSchedulingPreferences(draft().divisionsCount);
    },
    /** Call it when the user enters a field. All keys until the next call count as one change. */
    startTyping(): void {
      const before = resizing()();
      undoTyping = () => resizing().set(before);
    },
    useSize: (size: LeagueFormat): void => {
      const { playersPerDivision: usual } = usualSettings;
      edit((settings) => ({ ...size, ...movementAfter(usual, settings, size.playersPerDivision) }));
      resizeFutureDivisionSchedulingPreferences(size.divisionsCount);
    },
    toggleSwitch,
    toggleTieBreak: () => toggleSwitch('tieBreakEnabled'), // no page calls this
    toggleAllowAllSetsAfterWinner: () => toggleSwitch('allowAllSetsAfterWinner'), // no page calls this

    addCourt: () =>
      edit(({ courts }) => {
        let number = courts.length + 1;
        while (courts.some(({ name }) => name === defaultCourtName(number))) number++;
        return { courts: addedCourt(courts, defaultCourtName(number), clock.now().getTime()) };
      }),
    removeCourt: (id: string) => edit(({ courts }) => ({ courts: withoutCourt(courts, id) })),
    toggleCourt: (id: string) =>
      edit(({ courts }) => ({ courts: changedById(courts, id, ({ active }) => ({ active: !active })) })),
    updateCourtName: (id: string, event: Event) =>
      edit(({ courts }) => ({ courts: changedById(courts, id, () => ({ name: typedText(event) })) })),

    addAdjustmentRule: () =>
      edit(({ adjustmentRules }) => ({ adjustmentRules: addedRule(adjustmentRules, clock.now().getTime()) })),
    removeAdjustmentRule: (id: string) =>
      edit(({ adjustmentRules }) => ({ adjustmentRules: adjustmentRules.filter((rule) => rule.id !== id) })),
    toggleAdjustmentRule: (id: string) =>
      edit(({ adjustmentRules }) => ({
        adjustmentRules: changedById(adjustmentRules, id, ({ enabled }) => ({ enabled: !enabled })),
      })),
    updateAdjustmentRuleTextField: (id: string, field: 'name' | 'description', event: Event) =>
      edit(({ adjustmentRules }) => ({
        adjustmentRules: changedById(adjustmentRules, id, () => ({ [field]: typedText(event) })),
      })),
    updateAdjustmentRuleTrigger(id: string, text: string): void {
      const trigger = triggerOf(text);
      if (!trigger) return;
      edit(({ adjustmentRules }) => ({ adjustmentRules: changedById(adjustmentRules, id, () => ({ trigger })) }));
    },
    updateAdjustmentRulePoints: (id: string, event: Event) =>
      edit(({ adjustmentRules }) => ({
        adjustmentRules: changedById(adjustmentRules, id, () => ({ pointsDelta: typedNumber(typedText(event)) })),
      })),

    setClassificationTableSetting: (flag: TableFlag, shown: boolean) =>
      edit(({ tableRankingSettings: { classificationTable, leagueRanking } }) => ({
        tableRankingSettings: {
          classificationTable: { ...classificationTable, [tableFlags[flag]]: shown },
          leagueRanking,
        },
      })),
    setLeagueRankingEnabled: (enabled: boolean) =>
      edit(({ tableRankingSettings }) => ({
        tableRankingSettings: { ...tableRankingSettings, leagueRanking: { enabled } },
      })),

    togglePreferredDay: (day: number) =>
      schedule(({ scheduling }) => ({ preferredDaysOfWeek: toggledDay(scheduling.preferredDaysOfWeek, day) })),
    updateSchedulingStartDate: (event: Event) =>
      schedule(() => ({ startDate: startDateOr(typedText(event), clock.today()) })),
    updateSchedulingTime: (event: Event) => schedule(() => ({ defaultStartTime: typedText(event) })),
    updateSchedulingNumberField: (field: SchedulingNumberField, event: Event) =>
      schedule(() => ({ [field]: schedulingNumber(field, typedText(event)) })),
    setSchedulingFlag(flag: SchedulingFlag, on: boolean): void {
      if (flag === 'avoidRepeatedPartners' && !mayRotatePartners(draft())) return;
      schedule(() => ({ [flag]: on }));
    },
  };
}
