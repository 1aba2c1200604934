import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { CoachAvailability, TrainingCoach } from '../../../core/data/training/training-coach.record';
import { mayHaveHappened } from '../../../core/connection/failure.rules';
import { injectFileStorage } from '../../../core/files/lazy-file-storage';
import { keptFile } from '../../../core/session/kept-files';
import { TrainingService } from '../../../domain/training/training.service';
import { inWeekOrder } from '../../../domain/training/training-sessions.rules';
import { weekPaintingTopic } from '../../../shared/week-grid/week-painting.topic';
import { keptForm } from '../../../shared/kept-form';
import type { TrainingSectionTopic } from '../training-section.topic';
import { availabilityOfCells, cellsOfAvailability } from './coach-availability.rules';

const usualAvailability: readonly CoachAvailability[] = [
  { id: 'availability-1-1800-2100', weekday: 1, startTime: '18:00', endTime: '21:00' },
];

const formOf = (coach?: TrainingCoach) => ({
  name: coach?.name ?? '',
  description: coach?.description ?? '',
  cells: cellsOfAvailability(coach?.availability ?? usualAvailability),
  /** A new photo, see `keptFile`. */
  photoId: '',
});

export type CoachEditorTopic = ReturnType<typeof coachEditorTopic>;

/** Edits a coach's profile, photo and availability. */
export function coachEditorTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const files = injectFileStorage();
  const coachEditorOpen = signal(false);
  const editingCoachId = signal('');
  /** The coach whose form is open. Stays empty for a new coach, also when they have an id. */
  const openedId = signal('');
  /** Stays true while the photo of a new coach is retried, although the coach already has an id. */
  const isNewCoach = signal(true);
  const stored = () => section.coaches().find(({ id }) => id === editingCoachId());
  const form = keptForm(
    () => formOf(stored()),
    () => `coach ${section.clubId()} ${openedId()}`,
  );
  const cells = computed(() => form.value().cells);
  const newPhoto = keptFile(computed(() => form.value().photoId));
  const coachEditorError = signal<string | null>(null);
  const saving = oneAtATime(coachEditorError);

  const painting = weekPaintingTopic(
    {
      saving: saving.busy,
      selection: cells,
      paint: (painted, selected) => {
        const next = new Set(cells());
        for (const cell of painted) next[selected ? 'add' : 'delete'](cell);
        form.edit({ cells: next });
      },
    },
    computed(() =>
      ([1, 2, 3, 4, 5, 6, 7] as const).map((value) => {
        const name = section.texts().weekdays[value];
        return { value, name, label: name.slice(0, 3) };
      }),
    ),
  );

  function open(coach?: TrainingCoach): void {
    openedId.set(coach?.id ?? '');
    editingCoachId.set(openedId());
    isNewCoach.set(!coach);
    // Only the response to the last attempt was lost.
    if (!coach && section.coaches().some(({ id }) => id.includes(form.id()))) form.discard();
    coachEditorError.set(null);
    section.showResult();
    coachEditorOpen.set(true);
  }

  function closeCoachEditor(): void {
    painting.cancelAvailabilityPaint();
    coachEditorOpen.set(false);
  }

  function cancelCoachEditor(): void {
    form.discard();
    closeCoachEditor();
  }

  function selectCoachPhoto(event: Event): void {
    const input = event.target as HTMLInputElement;
    const [file] = input.files ?? [];
    if (!file) return;
    form.edit({ photoId: newPhoto.add(file) });
    // Reset the input, so that the user can select the same file again after it was refused.
    input.value = '';
  }

  async function saveCoach(): Promise<void> {
    const [clubId, uploadedByUserId] = [section.clubId(), section.userId()];
    if (!clubId || !uploadedByUserId || saving.busy()) return;
    if (cells().size === 0) return section.showError(section.texts().noAvailability);
    if (
      !(await saving.run(async () => {
        if (stored()) await section.refuseOvertaken(form);
        await form.save((edits) => store(clubId, uploadedByUserId, edits));
      }, section.texts().coachNotSaved))
    )
      return;
    cancelCoachEditor();
    section.showResult({ message: section.texts().coachSaved });
  }

  /** A new coach with a photo stays a draft until the photo is uploaded. The old photo is deleted last. */
  async function store(clubId: string, uploadedByUserId: string, edits: object): Promise<void> {
    const file = newPhoto.file();
    const before = stored();
    const { name, description } = form.value();
    const profile = {
      clubId,
      name,
      description,
      availability: availabilityOfCells(cells()),
      photoUrl: before?.photoUrl,
      photoStoragePath: before?.photoStoragePath,
    };
    const edited = Object.keys(edits).map((name) => (name === 'cells' ? 'availability' : name));
    const { coachId } = await training.saveCoach({
      ...profile,
      ...(editingCoachId() ? { coachId: editingCoachId(), edited } : { requestId: form.id() }),
      status: isNewCoach() && file ? 'draft' : 'active',
    });
    editingCoachId.set(coachId);
    if (!file) return;

    const storage = await files();
    const photo = await storage.uploadTrainingCoachPhoto({ clubId, coachId, file, uploadedByUserId });
    try {
      const { url: photoUrl, storagePath: photoStoragePath } = photo;
      const withPhoto = { ...profile, photoUrl, photoStoragePath, edited: ['photoUrl', 'photoStoragePath'] };
      await training.saveCoach({ ...withPhoto, coachId, status: 'active' });
    } catch (failure) {
      // If only the answer was lost, the save may have succeeded. Delete the photo only after a refusal.
      if (!mayHaveHappened(failure)) await storage.deleteTrainingCoachPhoto(photo.storagePath).catch(() => undefined);
      throw failure;
    }
    const old = before?.photoStoragePath;
    if (old && old !== photo.storagePath) await storage.deleteTrainingCoachPhoto(old).catch(() => undefined);
  }

  function archiveCoach({ clubId, id, name }: TrainingCoach): Promise<boolean> {
    const texts = section.texts();
    const classes = inWeekOrder(training.getGroupsForCoach(id))
      .filter(({ participants }) => participants.length > 0)
      .map((group) => `${section.nameOf(group)}: ${group.participants.map((player) => player.displayName).join(', ')}`);
    const question = [texts.archiveCoachBody(name)];
    if (classes.length > 0) question.push(texts.classesGoOn(classes.join('\n')));
    return section.confirmed([texts.archiveCoachTitle, question.join('\n')], () => training.archiveCoach(clubId, id), {
      done: texts.coachArchived,
      failed: texts.coachNotArchived,
    });
  }

  return {
    painting,
    coachEditorOpen: coachEditorOpen.asReadonly(),
    saving: saving.busy,
    isNewCoach: isNewCoach.asReadonly(),
    coachName: computed(() => form.value().name),
    coachDescription: computed(() => form.value().description),
    edit: form.edit,
    hasEdits: form.hasEdits,
    discard: form.discard,
    coachPhotoPreview: computed(() => newPhoto.url() || (stored()?.photoUrl ?? '')),
    coachEditorError: coachEditorError.asReadonly(),
    coachAvailabilitySelectedCount: computed(() => cells().size),
    openNewCoach: (): void => open(),
    editCoach: (coach: TrainingCoach): void => open(coach),
    closeCoachEditor,
    cancelCoachEditor,
    selectCoachPhoto,
    clearCoachAvailabilityGrid: (): void => form.edit({ cells: new Set() }),
    saveCoach,
    archiveCoach,
  };
}
