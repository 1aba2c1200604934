import { inject, untracked } from '@angular/core';

import { cellOfUser } from '../../core/session/cell-of-user';
import { documentIds } from '../../core/data/collections';
import type { Penalty, PenaltyAdjustment } from '../../core/data/competition/penalty.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { AdjustmentRule } from '../../core/data/leagues/league-structure.record';
import { RecordsByKey } from '../../core/data/kept/records-by-key';

const buildPenalty = (divisionId: string, playerId: string, adjustments: readonly PenaltyAdjustment[]): Penalty => ({
  id: documentIds.penalty(divisionId, playerId),
  divisionId,
  playerId,
  adjustments: [...adjustments],
  value: adjustments.reduce((sum, { pointsDelta }) => sum + pointsDelta, 0),
});

/** The points that admins give or take by hand: the stored ones, and over them those not saved yet. */
export function divisionPenalties() {
  const backend = inject(FirebaseReadService);
  const dataService = injectDataService();
  const loaded = new RecordsByKey<Penalty>('ajustes', (penalty) => penalty.divisionId);
  const unsaved = cellOfUser<readonly Penalty[]>(() => []);
  const ownSource = () => (backend.isConfigured() ? 'firestore' : 'mock');

  const unsavedOf = (divisionId: string) => unsaved().filter((penalty) => penalty.divisionId === divisionId);

  function penaltyOf(divisionId: string, playerId: string): Penalty {
    const isWanted = (penalty: Penalty) => penalty.playerId === playerId;
    const penalty = unsavedOf(divisionId).find(isWanted) ?? loaded.of(divisionId).find(isWanted);
    return penalty ?? buildPenalty(divisionId, playerId, []);
  }

  const getAdjustmentsForPlayer = (divisionId: string, playerId: string): PenaltyAdjustment[] =>
    penaltyOf(divisionId, playerId).adjustments.map((adjustment) => ({ ...adjustment }));

  function override(divisionId: string, playerId: string, adjustments: readonly PenaltyAdjustment[]): void {
    const edited = buildPenalty(divisionId, playerId, adjustments);
    unsaved.update((penalties) => [...penalties.filter(({ id }) => id !== edited.id), edited]);
  }

  function applyAdjustmentRule(divisionId: string, playerId: string, rule: AdjustmentRule): void {
    const adjustments = untracked(() => getAdjustmentsForPlayer(divisionId, playerId));
    const now = new Date();
    const added: PenaltyAdjustment = {
      id: `${rule.id}-${now.getTime()}-${adjustments.length + 1}`,
      ruleId: rule.id,
      ruleName: rule.name || 'Adjustment',
      description: rule.description,
      trigger: rule.trigger,
      pointsDelta: rule.pointsDelta,
      appliedAt: now.toISOString(),
    };
    override(divisionId, playerId, [...adjustments, added]);
  }

  function removeAppliedAdjustment(divisionId: string, playerId: string, adjustmentId: string): void {
    const adjustments = untracked(() => getAdjustmentsForPlayer(divisionId, playerId));
    override(
      divisionId,
      playerId,
      adjustments.filter(({ id }) => id !== adjustmentId),
    );
  }

  function applyAdjustmentOverride(divisionId: string, playerId: string, points: number): void {
    const now = new Date();
    const manual: PenaltyAdjustment = {
      id: `manual-${now.getTime()}`,
      ruleName: 'Manual adjustment',
      trigger: 'manual',
      pointsDelta: points,
      appliedAt: now.toISOString(),
    };
    override(divisionId, playerId, points === 0 ? [] : [manual]);
  }

  async function refreshDivisionPenalties(divisionId: string): Promise<void> {
    if (backend.isConfigured()) {
      await loaded.load(divisionId, () => backend.getPenaltiesForDivision(divisionId), 'mock');
    } else {
      loaded.put(divisionId, [], 'mock');
    }
  }

  function clearDivisionPenaltyState(divisionId: string): void {
    loaded.put(divisionId, [], ownSource());
    unsaved.update((penalties) => penalties.filter((penalty) => penalty.divisionId !== divisionId));
  }

  async function saveDivisionPenaltyChanges(divisionId: string): Promise<void> {
    const saved = untracked(() => unsavedOf(divisionId));
    const data = saved.length > 0 ? await dataService() : undefined;
    for (const penalty of saved) {
      if (penalty.adjustments.length > 0) await data?.upsertPenalty(penalty);
      else await data?.deletePenalty(divisionId, penalty.playerId);
    }
    const others = untracked(() => loaded.of(divisionId)).filter(
      ({ id }) => !saved.some((penalty) => penalty.id === id),
    );
    loaded.put(divisionId, [...others, ...saved.filter(({ adjustments }) => adjustments.length > 0)], ownSource());
    unsaved.update((penalties) => penalties.filter((penalty) => !saved.includes(penalty)));
  }

  return {
    getPenaltyForPlayer: (divisionId: string, playerId: string): number => penaltyOf(divisionId, playerId).value,
    getAdjustmentsForPlayer,
    getSourceForDivision: loaded.sourceOf,
    getErrorForDivision: loaded.errorOf,
    hasPendingPenaltyChanges: (divisionId: string): boolean => unsavedOf(divisionId).length > 0,
    applyAdjustmentRule,
    removeAppliedAdjustment,
    applyAdjustmentOverride,
    clearPenalty: (divisionId: string, playerId: string): void => override(divisionId, playerId, []),
    refreshDivisionPenalties,
    clearDivisionPenaltyState,
    saveDivisionPenaltyChanges,
  };
}
