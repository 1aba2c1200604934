import { computed, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { OpenedSeason } from '../../core/data/competition/league-structure.writes';
import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { nowText } from '../../core/tools/time';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import type { AdminDashboardTexts } from '../shared/admin-dashboard.texts';
import {
  buildUpdatedDivisionsForSeason,
  withPlannedStructure,
  withStructureInForce,
  type StructureEdits,
} from './structure-changes.rules';
import { cloneStructureSettings } from './structure-edits.rules';
import type { StructureLeagueTopic } from './structure-league.topic';
import type { StructureTexts } from './structure.texts';
import type { WorkingCopyTopic } from './working-copy.topic';

const plannedAndShown =
  'Alterações guardadas. Tabela e Ranking foram aplicados à época ativa; as restantes regras serão aplicadas apenas na próxima época.';
const planned = 'Alterações guardadas para a próxima época. A época ativa não foi alterada.';
const shown = 'Tabela e Ranking atualizados para a época ativa.';

export type StructureSaveTopic = ReturnType<typeof structureSaveTopic>;

/** Stores the edited rules: for the next season while one runs, else at once, with a season that opens by them. */
export function structureSaveTopic(
  league: StructureLeagueTopic,
  copy: WorkingCopyTopic,
  texts: Signal<StructureTexts>,
  adminTexts: Signal<AdminDashboardTexts>,
) {
  const leagues = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const leagueData = inject(LeagueDataSyncService);
  const dataService = injectDataService();
  const isConfigured = inject(FirebaseAuthService).isConfigured();

  const saving = signal(false);
  const deferralOpen = signal(false);
  /** The same rules, sent again after a lost answer, are the same decision. */
  const decidedAt = linkedSignal({ source: copy.currentStructureSettings, computation: () => nowText() });
  const canSaveStructure = computed(
    () => !saving() && (copy.hasStructureChanges() || (!league.hasActiveSeason() && copy.structureNeedsBootstrap())),
  );

  /** Reads what the save is judged by; whatever is unread ends the save before anything is written. */
  async function readSeason(leagueId: string) {
    const before = untracked(league.activeSeason);
    if (!isConfigured) return before;
    await seasons.refreshLeagueSeasons(leagueId);
    const unread = untracked(() => seasons.getErrorForLeague(leagueId));
    if (unread) throw new Error(unread);
    const season = untracked(() => seasons.getActiveSeasonForLeague(leagueId));
    if (season?.id !== before?.id) throw new Error(texts().seasonChanged);
    if (!season) return undefined;
    await divisions.refreshSeasonDivisions(season.id);
    const unreadDivisions = untracked(() => divisions.getErrorForSeason(season.id));
    if (unreadDivisions) throw new Error(unreadDivisions);
    return season;
  }

  async function store(current: League, change: (stored: League) => League, opened?: OpenedSeason): Promise<League> {
    if (!isConfigured) return change(current);
    return (await dataService()).saveLeagueStructure(current.id, change, opened);
  }

  async function planForNextSeason(current: League, edits: StructureEdits, tablesChanged: boolean): Promise<string> {
    const plannedAt = copy.plannedAt();
    let others: League | undefined;
    const changed = await store(current, (stored) => {
      const storedAt = stored.nextSeasonStructureSettingsUpdatedAt;
      // An answer that got lost makes the same save come twice.
      others = edits.rulesChanged && storedAt !== plannedAt && storedAt !== edits.savedAt ? stored : undefined;
      if (others) throw new Error(texts().rulesChanged);
      return withPlannedStructure(stored, edits);
    }).catch((failure) => {
      if (others) {
        leagues.updateLeague(others);
        copy.loadAgain();
      }
      throw failure;
    });
    leagues.updateLeague(changed);
    if (!edits.rulesChanged) return shown;
    return tablesChanged ? plannedAndShown : planned;
  }

  async function openFirstSeason(current: League, { settings, savedAt }: StructureEdits): Promise<string> {
    const season = seasons.planSeason(current.id, savedAt);
    const known = divisions.planDivisions(season.id, current.structureSettings);
    const opened = {
      season,
      divisions: buildUpdatedDivisionsForSeason(season.id, settings, known, texts().divisionName),
    };
    const changed = await store(current, (stored) => withStructureInForce(stored, settings, savedAt), opened);
    leagues.updateLeague(changed);
    divisions.setSeasonDivisions(season.id, opened.divisions);
    seasons.upsertSeason(season);
    return texts().seasonCreated(changed.name, opened.divisions.length);
  }

  async function saveStructureSettings(): Promise<void> {
    if (!canSaveStructure()) return;
    copy.clearStructureFeedback();
    const current = league.selectedLeague();
    if (!current) return copy.error.set('No selected league available for Structure & Rules save.');
    const isStillShown = () => league.selectedLeague()?.id === current.id;

    const edits: StructureEdits = {
      settings: cloneStructureSettings(copy.currentStructureSettings()),
      tablesBefore: copy.tablesBefore(),
      rulesChanged: copy.hasDeferredStructureChanges(),
      entries: copy.entries(),
      savedAt: decidedAt(),
    };
    const tablesChanged = copy.hasTableRankingChanges();
    saving.set(true);
    try {
      const season = await readSeason(current.id);
      const message = season
        ? await planForNextSeason(current, edits, tablesChanged)
        : await openFirstSeason(current, edits);
      if (isStillShown()) copy.settle(edits.settings);
      if (isConfigured) {
        leagueData.markLeagueStale(current.id);
        await league.reload(current.id, 'Failed to refresh league overview after saving structure:');
      }
      if (isStillShown()) copy.message.set(message);
    } catch (failure) {
      if (isStillShown()) copy.error.set(failureText(failure, 'Error saving Structure & Rules.'));
    } finally {
      saving.set(false);
    }
  }

  return {
    saving: saving.asReadonly(),
    deferralOpen: deferralOpen.asReadonly(),
    canSaveStructure,
    structureSaveButtonLabel: computed(() => {
      if (saving()) return adminTexts().structureSavingLabel;
      if (league.hasActiveSeason() && copy.hasDeferredStructureChanges()) return 'Guardar para a próxima época';
      if (league.hasActiveSeason() && copy.hasTableRankingChanges()) return 'Guardar Tabela e Ranking';
      return adminTexts().structureSaveChangesLabel;
    }),
    async requestSaveStructureSettings(): Promise<void> {
      if (!canSaveStructure()) return;
      if (league.hasActiveSeason() && copy.hasDeferredStructureChanges()) deferralOpen.set(true);
      else await saveStructureSettings();
    },
    cancelDeferredStructureSave(): void {
      if (!saving()) deferralOpen.set(false);
    },
    async confirmDeferredStructureSave(): Promise<void> {
      if (saving()) return;
      deferralOpen.set(false);
      await saveStructureSettings();
    },
  };
}
