import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import type { LeagueNumber, LeagueSwitch } from '../../core/data/leagues/league-settings';
import type {
  LeagueStructureSettings,
  LeagueTableRankingSettings,
} from '../../core/data/leagues/league-structure.record';
import { clock } from '../../core/tools/clock';
import type { LeagueSize } from '../../domain/season-changes/league-size.rules';
import { SeasonTransitionService } from '../../domain/season-changes/season-transition.service';
import {
  buildDivisionEntries,
  haveSameDays,
  haveSameRules,
  haveSameTables,
  resizeEntries,
  withOwnEdits,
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
  toggledDay,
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

interface LoadedRules {
  readonly settings: LeagueStructureSettings;
  readonly plannedAt: string | undefined;
}

const areSame = (a: LeagueStructureSettings, b: LeagueStructureSettings): boolean =>
  haveSameRules(a, b, clock.today()) && haveSameTables(a, b);

interface EditedRules {
  readonly id: string | undefined;
  readonly reading: number;
  readonly baseline: LeagueStructureSettings | undefined;
}

export type WorkingCopyTopic = ReturnType<typeof workingCopyTopic>;

/** The rules of the league with unsaved edits. */
export function workingCopyTopic(league: StructureLeagueTopic, defaultCourtName: (number: number) => string) {
  const { selectedLeague, activeSeason, activeDivisions, takesRulesAtOnce } = league;
  const transitions = inject(SeasonTransitionService);

  /** Incremented to load the rules again after another admin has changed them. */
  const readings = signal(0);
  const loadKey = computed(() => {
    const id = selectedLeague()?.id;
    const season = activeSeason()?.id ?? 'no-active-season';
    return id && `${id}:${season}:${takesRulesAtOnce() ? 'at-once' : 'later'}:${readings()}`;
  });

  function load(): LoadedRules | undefined {
    const current = selectedLeague();
    if (!current) return undefined;
    const planned = activeSeason() && !takesRulesAtOnce() && current.nextSeasonStructureSettings;
    const settings = cloneStructureSettings(planned || current.structureSettings);
    const { tableRankingSettings } = cloneStructureSettings(current.structureSettings);
    const startDate = startDateOr(settings.scheduling.startDate, clock.today());
    return {
      settings: { ...withScheduling(settings, { startDate }), tableRankingSettings },
      plannedAt: current.nextSeasonStructureSettingsUpdatedAt,
    };
  }

  /** The rules as last loaded or saved. */
  const loaded = linkedSignal<string | undefined, LoadedRules | undefined>({
    source: loadKey,
    computation: (key, before) => (key ? untracked(load) : before?.value),
  });
  const baseline = computed(() => loaded()?.settings);
  /** The rules with the edits. The edits remain if a season starts or ends meanwhile. */
  const draft = linkedSignal<EditedRules, LeagueStructureSettings>({
    source: () => ({ id: selectedLeague()?.id, reading: readings(), baseline: baseline() }),
    computation: (now, before) => {
      const last = before?.source;
      const isSameLeague = last?.id === now.id && last?.reading === now.reading;
      if (before && last?.baseline && isSameLeague && !areSame(before.value, last.baseline)) return before.value;
      return now.baseline ?? before?.value ?? initialStructureSettings(clock.today());
    },
  });
  // Messages stay when the rules are loaded again, which happens after a save.
  const leagueId = computed(() => selectedLeague()?.id);
  const message = linkedSignal<string | undefined, string | null>({ source: leagueId, computation: () => null });
  const error = linkedSignal<string | undefined, string | null>({ source: leagueId, computation: () => null });

  const baselineEntries = computed((): readonly DivisionSchedulingEntry[] => {
    const [season, settings] = [activeSeason(), baseline()];
    const planned = takesRulesAtOnce() ? undefined : selectedLeague()?.nextSeasonDivisionSchedulingPreferences;
    return season && settings ? buildDivisionEntries(season.id, settings, activeDivisions(), planned) : [];
  });
  /** The edited list of divisions: the first `kept` of the loaded ones, followed by the new ones in `added`. */
  const resized = linkedSignal<
    LeagueStructureSettings | undefined,
    { readonly kept: number; readonly added: readonly DivisionSchedulingEntry[] }
  >({ source: baseline, computation: () => ({ kept: Infinity, added: [] }) });
  const entries = computed(() => [...baselineEntries().slice(0, resized().kept), ...resized().added]);

  function resizeFutureDivisionSchedulingPreferences(count: number): void {
    const season = activeSeason();
    if (!season) return;
    const kept = Math.min(resized().kept, baselineEntries().length, count);
    const all = resizeEntries(season.id, entries(), count, draft().scheduling.preferredDaysOfWeek);
    resized.set({ kept, added: all.slice(kept) });
  }

  function clearStructureFeedback(): void {
    message.set(null);
    error.set(null);
  }

  function edit(change: (settings: LeagueStructureSettings) => Partial<LeagueStructureSettings>): void {
    draft.update((settings) => ({ ...settings, ...change(settings) }));
    clearStructureFeedback();
  }
  const toggleSwitch = (name: LeagueSwitch): void => edit((settings) => ({ [name]: !settings[name] }));
  const schedule = (change: (settings: LeagueStructureSettings) => Partial<LeagueStructureSettings['scheduling']>) =>
    edit((settings) => withScheduling(settings, change(settings)));

  const hasDeferredStructureChanges = computed(() => {
    const before = baseline();
    if (!before) return false;
    return !haveSameRules(draft(), before, clock.today()) || !haveSameDays(entries(), baselineEntries());
  });
  const hasTableRankingChanges = computed(() => {
    const live = selectedLeague()?.structureSettings;
    return live !== undefined && !haveSameTables(draft(), live);
  });
  const hasStructureChanges = computed(() => {
    const before = baseline();
    return hasDeferredStructureChanges() || (before !== undefined && !haveSameTables(draft(), before));
  });

  // Shows rules from another device, unless there are unsaved edits. Saving them reports the conflict.
  effect(() => {
    const [stored, shown] = [load(), untracked(loaded)];
    if (!stored || !shown || hasStructureChanges()) return;
    const isShown = stored.plannedAt === shown.plannedAt && areSame(stored.settings, shown.settings);
    if (!isShown) readings.update((count) => count + 1);
  });

  return {
    currentStructureSettings: draft.asReadonly(),
    /** When the loaded rules for the next season were stored. */
    plannedAt: () => loaded()?.plannedAt,
    /** The rules without the edits. */
    baseline,
    entries,
    message,
    error,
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
    hasTableRankingChanges,
    structureNeedsBootstrap: computed(
      () =>
        league.seasonsAreRead() &&
        (!activeSeason() || (league.isCounted() && league.activeDivisionCount() !== draft().divisionsCount)),
    ),
    hasPendingNextSeasonStructure: computed(() => {
      const current = selectedLeague();
      return Boolean(current?.nextSeasonStructureSettings || current?.nextSeasonDivisionSchedulingPreferences?.length);
    }),
    tablesBefore: computed(() => (baseline() ?? draft()).tableRankingSettings),
    /** After a save, makes the settings the new baseline, with the table settings that other admins have changed. */
    settle(settings: LeagueStructureSettings): void {
      const tables = selectedLeague()?.structureSettings.tableRankingSettings ?? settings.tableRankingSettings;
      draft.update((edited) =>
        haveSameTables(edited, settings) ? { ...edited, tableRankingSettings: tables } : edited,
      );
      loaded.set({
        settings: { ...settings, tableRankingSettings: tables },
        plannedAt: selectedLeague()?.nextSeasonStructureSettingsUpdatedAt,
      });
    },
    discard(): void {
      readings.update((count) => count + 1);
      clearStructureFeedback();
    },
    /** Loads the rules of another admin, and keeps the fields that this user has edited. */
    loadAgain(): void {
      const [before, edited] = [baseline(), draft()];
      readings.update((count) => count + 1);
      if (!before) return;
      draft.update((stored) => withOwnEdits(stored, before, edited));
      if (edited.divisionsCount !== before.divisionsCount) {
        resizeFutureDivisionSchedulingPreferences(edited.divisionsCount);
      }
    },

    updateStructureNumberField(field: LeagueNumber, event: Event): void {
      edit((settings) => withStructureNumber(settings, field, typedText(event)));
      if (field === 'divisionsCount') resizeFutureDivisionSchedulingPreferences(draft().divisionsCount);
    },
    useSize: ({ divisionsCount, playersPerDivision }: LeagueSize): void => {
      edit(() => ({ divisionsCount, playersPerDivision }));
      resizeFutureDivisionSchedulingPreferences(divisionsCount);
    },
    toggleSwitch,
    toggleTieBreak: () => toggleSwitch('tieBreakEnabled'), // no page calls this
    toggleAllowAllSetsAfterWinner: () => toggleSwitch('allowAllSetsAfterWinner'), // no page calls this

    addCourt: () =>
      edit(({ courts }) => ({
        courts: addedCourt(courts, defaultCourtName(courts.length + 1), clock.now().getTime()),
      })),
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
