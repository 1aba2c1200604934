import { computed, inject, signal } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import { nowText } from '../../../core/tools/time';
import {
  asStep,
  scheduleAnnouncedMessage,
  type ScheduleAnnouncement,
} from '../../../domain/match-workflow/messages/match-workflow';
import { MatchStepsService } from '../../../domain/match-workflow/match-steps.service';
import { MatchService } from '../../../domain/matches/match.service';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import {
  getScheduleAnnouncementType,
  getScheduleFieldsChanged,
  scheduleOf,
  withEditedSchedule,
  withEditedSlot,
  type EditedSchedule,
} from './schedule.rules';
import { typedValue } from '../typed-value';

type ScheduleAnnouncementOutcome = 'none' | 'skipped' | 'failed' | 'posted';

export type MatchScheduleTopic = ReturnType<typeof matchScheduleTopic>;

/** When, where and behind which door the match is played: edited by managers, told in the match's channel. */
export function matchScheduleTopic(
  scene: MatchSceneTopic,
  labels: MatchLabelsTopic,
  feedback: MatchFeedbackTopic,
  chat: MatchChatTopic,
) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const { match, uiText, sentences, language } = scene;
  const editMatchModalOpen = signal(false);
  const entryCodeModalOpen = signal(false);
  const scheduleAnnouncementEnabled = signal(true);

  // Only what somebody has typed here lies over the stored schedule: the rest may go on changing under it.
  const typed = signal<Partial<EditedSchedule>>({});
  const typedEntryCode = signal<string | undefined>(undefined);
  const schedule = computed((): EditedSchedule => ({ ...scheduleOf(match()), ...typed() }));
  const editableEntryCode = computed(() => typedEntryCode() ?? match()?.entryCode ?? '');

  function edit(changes: Partial<EditedSchedule>): void {
    const stored = scheduleOf(match());
    const isNew = ([field, value]: [string, string]) => value !== stored[field as keyof EditedSchedule];
    typed.update((before) => Object.fromEntries(Object.entries({ ...before, ...changes }).filter(isNew)));
    feedback.clearSaveFeedback();
  }

  const announcementTypeFor = (before: Match, after: Match): ScheduleAnnouncement | null =>
    scene.canManageResults() ? getScheduleAnnouncementType(before, after) : null;

  const scheduleAnnouncementTypePreview = computed(() => {
    const shown = match();
    return shown && announcementTypeFor(shown, withEditedSlot(shown, schedule()));
  });

  /** Exactly what the save would post. */
  const getScheduleAnnouncementPreviewMessage = computed(() => {
    const [shown, type] = [match(), scheduleAnnouncementTypePreview()];
    if (!shown || !type) return '';
    return announcement(type, withEditedSchedule(shown, schedule(), {}, nowText())).text;
  });

  const announcement = (type: ScheduleAnnouncement, changed: Match) =>
    scheduleAnnouncedMessage(language(), type, changed, labels.placeLabel());

  function buildScheduleSaveSuccessMessage(outcome: ScheduleAnnouncementOutcome): string {
    const saved = scene.firebaseConfigured ? uiText().saveSuccess : uiText().scheduleLocalSaveSuccess;
    return outcome === 'none' ? saved : `${saved} ${sentences().announcement[outcome]}`;
  }

  async function saveMatchToFirestore(): Promise<void> {
    const shown = match();
    if (!shown || !scene.canShowManualSave()) return;
    await feedback.run(async () => {
      const user = scene.currentUser();
      const [edited, entryCode] = [typed(), typedEntryCode()];
      const isAnnounced = scheduleAnnouncementEnabled();
      const willTell = isAnnounced && scheduleAnnouncementTypePreview() !== null;
      let type: ScheduleAnnouncement | null = null;
      let isTold = !scene.firebaseConfigured;

      await steps.changeAndTell(
        { match: shown, channel: (willTell && chat.ensureCurrentMatchChatChannel(shown)) || undefined },
        (news) =>
          matches.change(
            { divisionId: shown.divisionId, matchId: shown.id },
            (stored, now) => {
              const wanted = { ...scheduleOf(stored), ...edited };
              const moved = withEditedSchedule(stored, wanted, { name: user?.name, userId: user?.id }, now);
              type = announcementTypeFor(stored, moved);
              return entryCode === undefined ? moved : { ...moved, entryCode: entryCode.trim() || undefined };
            },
            {
              ...news,
              sent: (message) => {
                isTold = true;
                news.sent(message);
              },
            },
          ),
        (changed, channelId) =>
          type && isAnnounced ? [{ ...announcement(type, changed), ...asStep.scheduled(channelId, changed) }] : [],
      );
      typed.set({});
      typedEntryCode.set(undefined);
      const outcome = !type ? 'none' : !isAnnounced ? 'skipped' : isTold ? 'posted' : 'failed';
      feedback.succeed(buildScheduleSaveSuccessMessage(outcome));
      feedback.closeSuccessModalsAfterDelay();
    }, uiText().saveErrorDefault);
  }

  async function saveEntryCodeFromActions(): Promise<void> {
    const shown = match();
    if (!shown || !scene.canManageResults()) return;
    await feedback.run(async () => {
      const entryCode = editableEntryCode().trim() || undefined;
      await matches.change({ divisionId: shown.divisionId, matchId: shown.id }, () => ({ entryCode }));
      typedEntryCode.set(undefined);
      feedback.succeed(uiText().saveSuccess);
      feedback.closeSuccessModalsAfterDelay();
    }, uiText().saveErrorDefault);
  }

  return {
    editMatchModalOpen: editMatchModalOpen.asReadonly(),
    entryCodeModalOpen: entryCodeModalOpen.asReadonly(),
    schedule,
    editableEntryCode,
    scheduleAnnouncementEnabled: scheduleAnnouncementEnabled.asReadonly(),
    availableCourts: computed(() =>
      [...(scene.selectedLeague()?.structureSettings.courts ?? [])]
        .filter(({ active }) => active)
        .sort((a, b) => a.order - b.order),
    ),
    hasUnsavedScheduleChanges: computed(() => {
      const shown = match();
      return shown !== null && getScheduleFieldsChanged(shown, schedule());
    }),
    hasUnsavedEntryCodeChanges: computed(() => (match()?.entryCode ?? '') !== editableEntryCode().trim()),
    scheduleAnnouncementTypePreview,
    getScheduleAnnouncementPreviewMessage,

    openEditMatchModalFromActions: () => editMatchModalOpen.set(true),
    closeEditMatchModal: () => editMatchModalOpen.set(false),
    openEntryCodeModalFromActions(): void {
      feedback.clearSaveFeedback();
      entryCodeModalOpen.set(true);
    },
    closeEntryCodeModal: () => entryCodeModalOpen.set(false),

    edit,
    onScheduledDateInput: (event: Event) => edit({ date: typedValue(event) }),
    onScheduledTimeInput: (which: 'start' | 'end', event: Event) =>
      edit(which === 'start' ? { startTime: typedValue(event) } : { endTime: typedValue(event) }),
    onCourtNameChange: (event: Event) => edit({ courtName: typedValue(event) }),
    onCourtNameButtonClick: (courtName: string) => edit({ courtName }),
    onSchedulingNoteInput: (event: Event) => edit({ note: typedValue(event) }),
    onEntryCodeInput(event: Event): void {
      typedEntryCode.set(typedValue(event));
      feedback.clearSaveFeedback();
    },
    onScheduleAnnouncementEnabledChange: ({ target }: Event) =>
      scheduleAnnouncementEnabled.set(!(target instanceof HTMLInputElement) || target.checked),

    saveMatchToFirestore,
    saveEntryCodeFromActions,
  };
}
