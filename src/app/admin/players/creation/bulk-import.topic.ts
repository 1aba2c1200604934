import { computed, inject, linkedSignal, signal } from '@angular/core';

import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { peopleMeant } from '../../shared/people-meant.rules';
import { buildPlayerBulkImportPreview, type PlayerBulkImportPreviewItem } from './bulk-import.rules';
import { bulkImportTexts } from './bulk-import.texts';
import { createFailureMessage } from './create-failure.rules';
import { creationTexts } from './creation.texts';
import { placeNewPlayer } from './new-players.rules';
import type { CreationSurroundings } from './player-creation.topic';

/** Players who are stored at once: all of them, each with card and place, or none. */
const playersAtOnce = 50;

export type BulkImportTopic = ReturnType<typeof bulkImportTopic>;

/** Many new players from a pasted list. */
export function bulkImportTopic({ host, club, directory, lists, lock }: CreationSurroundings) {
  const { context, language, isConfigured, isSaving, setError, clearMessages, allows, save } = host;
  const read = inject(FirebaseReadService);
  const rosters = inject(SeasonRosterService);
  const dialogs = inject(DialogsService);
  const texts = computed(() => bulkImportTexts[language()]);

  const isOpen = signal(false);
  const raw = signal('');
  /** Ids are made of it: who is stored again after a late answer is the same player. */
  const startedAt = linkedSignal({ source: raw, computation: () => new Date() });
  /** How many of how many players are stored, while an import runs. */
  const progress = signal<{ readonly done: number; readonly all: number } | undefined>(undefined);

  const preview = () =>
    buildPlayerBulkImportPreview(raw(), {
      divisions: lists.divisionRosterCards(),
      cards: lists.divisionRosterCards(),
      listed: directory.items(),
      people: directory.conflicts(),
      words: {
        texts: texts(),
        noDivision: context().labels.getPlayerNoDivisionLabel(),
        invalidEmail: context().labels.getPlayerEmailFormatInvalidMessage(),
        sharedEmail: (other) => context().labels.getPlayerEmailConflictMessage(other),
        identityConflict: (conflict) => context().labels.getPlayerIdentityConflictMessage(conflict),
        identityWarning: (warning) => context().labels.getPlayerIdentityWarningMessage(warning),
      },
    });
  /** While players come in, the club's list changes: the lines stay as they were confirmed. */
  const items = linkedSignal<PlayerBulkImportPreviewItem[] | undefined, PlayerBulkImportPreviewItem[]>({
    source: () => (progress() ? undefined : preview()),
    computation: (next, before) => next ?? before?.value ?? [],
  }).asReadonly();

  const validItems = computed(() => items().filter(({ valid }) => valid));
  const warningCount = computed(() => items().filter(({ warnings }) => warnings.length > 0).length);
  const hasLockedPlacementItems = computed(
    () =>
      lock.isSeasonRosterLocked() &&
      items().some(({ leagueStatus, divisionId }) => leagueStatus !== 'inactive' || divisionId !== ''),
  );
  const canRun = computed(
    () =>
      !isSaving() && validItems().length > 0 && validItems().length === items().length && !hasLockedPlacementItems(),
  );

  const confirmBulkImportWithWarnings = async (): Promise<boolean> =>
    warningCount() === 0 ||
    dialogs.confirm({
      heading: texts().question,
      message: texts().warnings(warningCount()),
      confirm: texts().importAnyway,
      cancel: context().labels.getPlayerDirectoryCancelLabel(),
      destructive: true,
      cssClass: 'player-remove-alert',
    });

  /** Answers how many are in: with those of an earlier try, but not those whom the club had before. */
  async function store(poolId: string): Promise<number> {
    const players = validItems().map((item) => ({
      ...item,
      divisionId: item.leagueStatus === 'active' ? item.divisionId : poolId,
    }));
    const league = context().selectedLeague();
    const ofClub = { id: club.clubId(), name: league?.clubName, leagueId: league?.id ?? '' };
    const all = players.map((player, index) =>
      placeNewPlayer(player, ofClub, 'admin_player_bulk_import', new Date(startedAt().getTime() + index)),
    );
    // Also whom another admin has brought since; but whom an earlier try has stored is the same player.
    const cards = isConfigured ? await read.getClubPlayersForClub(club.clubId()) : club.cards();
    const ids = new Set(all.map(({ card }) => card.id));
    const others = [...cards.filter(({ id }) => !ids.has(id)), ...directory.items().filter((one) => !one.clubPlayerId)];
    const meant = peopleMeant(players, others);
    const placed = all.filter((_, index) => !meant[index]);

    for (let done = 0; done < placed.length; done += playersAtOnce) {
      progress.set({ done, all: placed.length });
      const some = placed.slice(done, done + playersAtOnce);
      await rosters.admitPlayers(some, true);
      club.putCards(some.map(({ card }) => card));
      club.putPlaces(some.map(({ place }) => place));
    }
    return placed.length;
  }

  function show(open: boolean): void {
    isOpen.set(open);
    raw.set('');
    clearMessages();
  }

  return {
    isOpen: isOpen.asReadonly(),
    raw: raw.asReadonly(),
    progress: progress.asReadonly(),
    items,
    validItems,
    warningCount,
    hasLockedPlacementItems,
    canRun,
    readyNote: computed((): string => {
      const { fixFirst, readyWithWarnings, ready, empty } = texts();
      if (validItems().length < items().length) return fixFirst;
      if (items().length === 0) return empty;
      return warningCount() > 0 ? readyWithWarnings : ready;
    }),

    openPlayerBulkImportModal(): void {
      if (allows(context().canImportPlayers())) show(true);
    },
    closePlayerBulkImportModal(): void {
      if (!progress()) show(false);
    },
    changeText(text: string): void {
      raw.set(text);
      clearMessages();
    },

    async importPlayerBulkItems(): Promise<void> {
      if (!allows(context().canImportPlayers())) return;
      if (hasLockedPlacementItems()) return setError(lock.getRosterLockedPlayerPlacementErrorMessage());
      if (!canRun() || !(await confirmBulkImportWithWarnings())) return;
      const season = context().activeSeason();
      if (!season) return setError(creationTexts[language()].missingSeason);
      progress.set({ done: 0, all: validItems().length });
      const isDone = await save(
        async () => texts().imported(await store(buildPlayerPoolId(season.id))),
        createFailureMessage(() => creationTexts[language()]),
      );
      progress.set(undefined);
      if (!isDone) return;
      isOpen.set(false);
      raw.set('');
    },
  };
}
