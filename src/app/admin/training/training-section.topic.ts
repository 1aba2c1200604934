import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { caughtUp } from '../../core/connection/caught-up';
import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { patienceBeforeWrite } from '../../core/connection/patience';
import type { TrainingCoach, TrainingCoachStatus } from '../../core/data/training/training-coach.record';
import type { TrainingGroup, TrainingGroupStatus } from '../../core/data/training/training-group.record';
import { known } from '../../core/data/live-records';
import { AppLanguageService } from '../../core/language/app-language.service';
import { initialsOf } from '../../core/names/initials';
import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { TrainingService } from '../../domain/training/training.service';
import { DialogsService } from '../../shared/dialogs.service';
import { sectionResult } from '../shared/section-result';
import { nameOfClass, scheduleIn } from './class-name.rules';
import { adminTrainingTexts } from './training-section.texts';

export type TrainingSectionTopic = ReturnType<typeof trainingSectionTopic>;

/** Shared by the tabs of the section: the club's live lists, and the result of the last action. */
export function trainingSectionTopic() {
  const training = inject(TrainingService);
  const languages = inject(AppLanguageService);
  const dialogs = inject(DialogsService);
  const selectedClub = inject(ClubContextService).selectedClub;
  const currentUser = inject(CurrentUserService).currentUser;
  const clubId = computed(() => selectedClub()?.id ?? '');
  const userId = computed(() => currentUser()?.id ?? '');
  const texts = computed(() => languages.resolve(adminTrainingTexts));
  const result = sectionResult();
  /** The id of the last request that created classes. Their ids contain it. */
  const createdBy = signal('');

  const answers = {
    coaches: computed(() => (clubId() ? training.answerCoaches(clubId()) : [])),
    groups: computed(() => (clubId() ? training.answerGroups(clubId()) : [])),
    requests: computed(() => (clubId() ? training.answerRequests(clubId()) : [])),
  };
  const coaches = computed(() => known(answers.coaches()) ?? []);
  const activeCoaches = computed(() => coaches().filter(({ status }) => status === 'active'));
  const groups = computed(() => known(answers.groups()) ?? []);
  const pendingRequests = computed(() => known(answers.requests()) ?? []);

  function follow(club: string, user: string): void {
    if (club) training.ensureClubSubscription(club);
    if (club) training.ensureAdminRequestSubscription(club);
    if (user) training.ensureUserSubscription(user, club);
  }
  effect(() => {
    const [club, user] = [clubId(), userId()];
    untracked(() => follow(club, user));
  });

  const errorMessage = (failure: unknown, fallback: string): string =>
    failureText(failure, fallback, languages.language());

  const isSure = (heading: string, message: string, confirm = texts().confirm): Promise<boolean> =>
    dialogs.confirm({ heading, message, cancel: texts().cancel, confirm });

  /** Runs `work` if the user confirms it, and shows the result in the section. */
  async function confirmed(
    [heading, question, confirm]: readonly [heading: string, question: string, confirm?: string],
    work: (isHere: () => boolean) => Promise<void>,
    { done, failed }: { readonly done: string; readonly failed: string },
  ): Promise<boolean> {
    if (!(await isSure(heading, question, confirm))) return false;
    // Several of these actions may run at once, for different rows.
    if (!(await oneAtATime(result.showError).run(work, failed))) return false;
    result.showResult({ message: done });
    return true;
  }

  /** Throws if another admin has changed a field of the form. Until the app has caught up, it shows what the device knew. */
  async function refuseOvertaken(form: { readonly isAnyOvertaken: () => boolean }): Promise<void> {
    await caughtUp(undefined, patienceBeforeWrite);
    if (form.isAnyOvertaken()) throw new Error(texts().overtaken);
  }

  return {
    texts,
    language: languages.language,
    clubId,
    userId,
    createdBy,
    ...result,
    errorMessage,
    isSure,
    confirmed,
    refuseOvertaken,
    coaches,
    activeCoaches,
    /** The coach that a new form shows first. The coaches may load, or change, while the form is open. */
    firstCoachId: linkedSignal<readonly TrainingCoach[], string>({
      source: activeCoaches,
      computation: (active, last) => (active.find(({ id }) => id === last?.value) ?? active[0])?.id ?? '',
    }).asReadonly(),
    groups,
    pendingRequests,
    /** The length of a list; undefined if it isn't loaded. One list can fail while the others load. */
    countOf: (list: keyof typeof answers): number | undefined => known(answers[list]())?.length,
    loadState: computed(() => (clubId() ? training.getClubLoadState(clubId()) : 'idle')),
    readAgain: (): void => follow(clubId(), userId()),
    loadError: computed(() => (clubId() ? training.getClubError(clubId(), languages.language()) : null)),
    getStatusLabel: (status: TrainingCoachStatus | TrainingGroupStatus): string => texts().statuses[status],
    getCoachInitials: (name: string): string => initialsOf(name, 'TR'),
    getCoachName: (coachId: string): string => training.getCoach(coachId)?.name ?? texts().coachFallback,
    getGroup: (groupId: string): TrainingGroup | null => groups().find(({ id }) => id === groupId) ?? null,
    getGroupsForCoachCount: (coachId: string): number => training.getGroupsForCoach(coachId).length,
    formatSchedule: ({ weeklySlots }: TrainingGroup): string => scheduleIn(languages.language(), weeklySlots),
    nameOf: (group: TrainingGroup, lesson?: TrainingGroup['weeklySlots'][number]): string =>
      nameOfClass(group, languages.language(), lesson),
  };
}
