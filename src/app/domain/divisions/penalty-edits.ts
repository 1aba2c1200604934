import { untracked } from '@angular/core';

import { documentIds } from '../../core/data/collections';
import type { Penalty, PenaltyAdjustment } from '../../core/data/competition/penalty.record';
import type { RecordsByKey } from '../../core/data/loaded/records-by-key';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { AdjustmentRule } from '../../core/data/leagues/league-structure.record';
import { cellOfUser } from '../../core/session/cell-of-user';
import { clock } from '../../core/tools/clock';

const buildPenalty = (divisionId: string, playerId: string, adjustments: readonly PenaltyAdjustment[]): Penalty => ({
  id: documentIds.penalty(divisionId, playerId),
  divisionId,
  playerId,
  adjustments: [...adjustments],
  value: adjustments.reduce((sum, { pointsDelta }) => sum + pointsDelta, 0),
});

const latePenalty = -0.5;
const noShowPenalty = -1;

/**
 * Points that an admin adds or deducts by hand, until they are saved. No page calls the editing functions, not even for
 * no-shows and late arrivals. The standings only use `penaltyOf`.
 */
export function penaltyEdits(stored: RecordsByKey<Penalty>) {
  const dataService = injectDataService();
  const unsaved = cellOfUser<readonly Penalty[]>(() => []);
  const unsavedOf = (divisionId: string) => unsaved().filter((penalty) => penalty.divisionId === divisionId);

  function penaltyOf(divisionId: string, playerId: string): Penalty {
    const isWanted = (penalty: Penalty) => penalty.playerId === playerId;
    const penalty = unsavedOf(divisionId).find(isWanted) ?? stored.of(divisionId).find(isWanted);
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
    const now = clock.now();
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
    const now = clock.now();
    const manual: PenaltyAdjustment = {
      id: `manual-${now.getTime()}`,
      ruleName: 'Manual adjustment',
      trigger: 'manual',
      pointsDelta: points,
      appliedAt: now.toISOString(),
    };
    override(divisionId, playerId, points === 0 ? [] : [manual]);
  }

  async function saveDivisionPenaltyChanges(divisionId: string): Promise<void> {
    const saved = untracked(() => unsavedOf(divisionId));
    const data = saved.length > 0 ? await dataService() : undefined;
    for (const penalty of saved) {
      if (penalty.adjustments.length > 0) await data?.upsertPenalty(penalty);
      else await data?.deletePenalty(divisionId, penalty.playerId);
    }
    unsaved.update((penalties) => penalties.filter((penalty) => !saved.includes(penalty)));
  }

  return {
    penaltyOf,
    getAdjustmentsForPlayer,
    hasPendingPenaltyChanges: (divisionId: string): boolean => unsavedOf(divisionId).length > 0,
    applyAdjustmentRule,
    removeAppliedAdjustment,
    applyAdjustmentOverride,
    applyLatePenalty: (divisionId: string, playerId: string): void =>
      applyAdjustmentOverride(divisionId, playerId, latePenalty),
    applyNoShowPenalty: (divisionId: string, playerId: string): void =>
      applyAdjustmentOverride(divisionId, playerId, noShowPenalty),
    clearPenalty: (divisionId: string, playerId: string): void => override(divisionId, playerId, []),
    saveDivisionPenaltyChanges,
    forget: (divisionId: string): void =>
      unsaved.update((penalties) => penalties.filter((penalty) => penalty.divisionId !== divisionId)),
  };
}
