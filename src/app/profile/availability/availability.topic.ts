import { computed, effect, inject, linkedSignal, untracked } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { beforeWrite } from '../../core/connection/patience';
import type { PlayerAvailabilitySlot } from '../../core/data/competition/player-availability.record';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { PlayerAvailabilityService } from '../../domain/matches/player-availability.service';
import {
  cellsOfSlots,
  gridSelectionToSlots,
  hasOverlaps,
  isGridRepresentableSlot,
  overlapsPreservedSlot,
  withoutEmptySlots,
} from './availability-grid.rules';
import type { WeekCell } from '../../shared/week-grid/week-cells.rules';
import type { ProfileSceneTopic } from '../profile-scene.topic';

interface AvailabilityKey {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly userId: string;
}

export type AvailabilityTopic = ReturnType<typeof availabilityTopic>;

/** The player's stored availability, and the editor's changes to it. */
export function availabilityTopic(scene: ProfileSceneTopic) {
  const auth = inject(FirebaseAuthService);
  const availabilities = inject(PlayerAvailabilityService);
  const sync = inject(LeagueDataSyncService);
  const { isConfigured, texts } = scene;

  const key = computed(
    (): AvailabilityKey | undefined => {
      const [league, season, userId] = [scene.selectedLeague(), scene.activeSeason(), scene.userId()];
      const isOpen = scene.availableLeagues().some(({ id }) => id === league?.id);
      return league && season && userId && isOpen ? { leagueId: league.id, seasonId: season.id, userId } : undefined;
    },
    {
      equal: (a, b) => a?.leagueId === b?.leagueId && a?.seasonId === b?.seasonId && a?.userId === b?.userId,
    },
  );
  const canManageAvailability = computed(() => key() !== undefined);
  const isAvailabilityComing = computed(() => {
    const leagueId = scene.selectedLeague()?.id;
    return !!leagueId && !key() && sync.answerForLeague(leagueId) === undefined;
  });

  const perKey = <T>(start: (current: AvailabilityKey | undefined) => T) =>
    linkedSignal({ source: key, computation: (current) => untracked(() => start(current)) });
  const availabilityEditorOpen = perKey(() => false);
  const outcome = perKey((): 'read' | 'saved' | null => null);
  const availabilityMessage = computed(() => {
    if (outcome() === 'saved') return texts().availabilitySaveSuccess;
    return outcome() && (isConfigured ? texts().loadedFirestoreLabel : texts().loadedLocalLabel);
  });
  const availabilityError = perKey((): string | null => null);
  const saving = oneAtATime(availabilityError, key);
  const stored = perKey((current): readonly PlayerAvailabilitySlot[] =>
    current
      ? withoutEmptySlots(availabilities.getAvailability(current.leagueId, current.seasonId, current.userId).slots)
      : [],
  );
  /** The player's unsaved changes. Kept separate from the stored cells, so that a late response doesn't undo them. */
  const painted = perKey((): ReadonlyMap<WeekCell, boolean> => new Map());

  const selection = computed((): ReadonlySet<WeekCell> => {
    const cells = new Set(cellsOfSlots(stored()));
    for (const [cell, isSelected] of painted()) {
      if (isSelected) cells.add(cell);
      else cells.delete(cell);
    }
    return cells;
  });
  const gridSlots = computed(() => gridSelectionToSlots(selection()));
  const preservedSlots = computed(() => stored().filter((slot) => !isGridRepresentableSlot(slot)));
  const editableAvailabilitySlots = computed(() => [...preservedSlots(), ...gridSlots()]);

  const availabilitySummaryLabel = computed(() => {
    const slots = editableAvailabilitySlots();
    return texts().availabilitySummary(slots.filter(({ active }) => active).length, slots.length);
  });
  const availabilityWarnings = computed(() =>
    hasOverlaps(editableAvailabilitySlots()) ? [texts().overlapWarning] : [],
  );
  /** Whether saving is blocked. Only counts problems that the player can solve. */
  const hasAvailabilityIssues = computed(() => overlapsPreservedSlot(gridSlots(), preservedSlots()));

  function clearOutcome(): void {
    outcome.set(null);
    availabilityError.set(null);
  }

  /** Loads the stored availability. Returns false if the page meanwhile shows another season or user. */
  async function read(wanted: AvailabilityKey): Promise<boolean> {
    const { slots } = await availabilities.refreshAvailability(wanted.leagueId, wanted.seasonId, wanted.userId);
    if (key() !== wanted) return false;
    stored.set(withoutEmptySlots(slots));
    return true;
  }

  async function refreshInitialAvailability(wanted: AvailabilityKey): Promise<void> {
    try {
      if (isConfigured && (await auth.waitForInitialAuthUser())?.uid !== wanted.userId) return;
      if (key() !== wanted || !(await read(wanted))) return;
      outcome.set('read');
      availabilityError.set(null);
    } catch (error) {
      if (key() !== wanted) return;
      console.warn('[ProfilePage] Não foi possível carregar a disponibilidade do jogador.', error);
      clearOutcome();
    }
  }

  effect(() => {
    const wanted = key();
    if (wanted) void untracked(() => refreshInitialAvailability(wanted));
  });

  function openAvailabilityEditor(): void {
    if (!canManageAvailability()) return;
    clearOutcome();
    availabilityEditorOpen.set(true);
  }

  function closeAvailabilityEditor(): void {
    if (saving.busy() || !availabilityEditorOpen()) return;
    painted.set(new Map());
    clearOutcome();
    availabilityEditorOpen.set(false);
  }

  function paint(cells: Iterable<WeekCell>, isSelected: boolean): void {
    painted.update((before) => new Map([...before, ...[...cells].map((cell) => [cell, isSelected] as const)]));
    clearOutcome();
  }

  async function saveAvailability(): Promise<void> {
    const wanted = key();
    if (!wanted) return;
    await saving.run(async () => {
      outcome.set(null);
      // Saving replaces all slots, and another device may have changed them since they were read.
      if (!(await beforeWrite(read(wanted)))) return;
      if (hasAvailabilityIssues()) {
        availabilityError.set(texts().saveBlocked);
        return;
      }
      const slots = editableAvailabilitySlots();
      await availabilities.saveAvailability({
        id: `availability-${wanted.seasonId}-${wanted.userId}`,
        ...wanted,
        slots,
      });
      if (key() !== wanted) return;
      stored.set(slots);
      painted.set(new Map());
      outcome.set('saved');
      availabilityEditorOpen.set(false);
    }, texts().availabilitySaveError);
  }

  return {
    canManageAvailability,
    isAvailabilityComing,
    availabilityEditorOpen: availabilityEditorOpen.asReadonly(),
    availabilityMessage,
    isAvailabilitySaved: computed(() => outcome() === 'saved'),
    availabilityError: availabilityError.asReadonly(),
    availabilitySaving: saving.busy,
    selection,
    availabilitySummaryLabel,
    availabilityWarnings,
    hasAvailabilityIssues,
    openAvailabilityEditor,
    closeAvailabilityEditor,
    paint,
    clearAvailabilityGrid: () => paint(selection(), false),
    saveAvailability,
  };
}
