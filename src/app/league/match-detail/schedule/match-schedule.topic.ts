import { computed, linkedSignal, signal, untracked, type WritableSignal } from '@angular/core';
import { inject } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import { nowText } from '../../../core/tools/time';
import { ChatService } from '../../../domain/chat/chat.service';
import { scheduleAnnouncedMessage, type ScheduleAnnouncement } from '../../../domain/chat/workflow/match-workflow';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import type { MatchStoreTopic } from '../match-store.topic';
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
  store: MatchStoreTopic,
  feedback: MatchFeedbackTopic,
  chat: MatchChatTopic,
) {
  const chats = inject(ChatService);
  const { match, uiText, sentences, language } = scene;
  const editMatchModalOpen = signal(false);
  const entryCodeModalOpen = signal(false);
  const scheduleAnnouncementEnabled = signal(true);

  // What is typed stays over closed dialogs, until the stored schedule or code is another one.
  const storedKey = computed(() => {
    const shown = match();
    return JSON.stringify([shown?.id, scheduleOf(shown), shown?.schedulingMeta?.note, shown?.entryCode]);
  });
  const edited = <T>(stored: (shown: Match | null) => T): WritableSignal<T> =>
    linkedSignal({ source: storedKey, computation: () => untracked(() => stored(match())) });
  const schedule = edited(scheduleOf);
  const editableEntryCode = edited((shown) => shown?.entryCode ?? '');

  function edit(changes: Partial<EditedSchedule>): void {
    schedule.update((before) => ({ ...before, ...changes }));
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

  async function maybePostScheduleAnnouncementToChat(
    changed: Match,
    type: ScheduleAnnouncement | null,
  ): Promise<ScheduleAnnouncementOutcome> {
    if (!type) return 'none';
    if (!scheduleAnnouncementEnabled()) return 'skipped';
    const channel = chat.ensureCurrentMatchChatChannel(changed);
    if (!channel) return 'failed';
    try {
      await chats.persistMatchChannel(channel);
      await chat.post(channel, announcement(type, changed));
      return 'posted';
    } catch (error) {
      console.error('Failed to announce a schedule:', error);
      return 'failed';
    }
  }

  function buildScheduleSaveSuccessMessage(outcome: ScheduleAnnouncementOutcome): string {
    const saved = scene.firebaseConfigured ? uiText().saveSuccess : uiText().scheduleLocalSaveSuccess;
    return outcome === 'none' ? saved : `${saved} ${sentences().announcement[outcome]}`;
  }

  async function saveMatchToFirestore(): Promise<void> {
    if (!match() || !scene.canShowManualSave()) return;
    await feedback.run(async () => {
      const user = scene.currentUser();
      const [wanted, entryCode] = [schedule(), editableEntryCode().trim() || undefined];
      let type: ScheduleAnnouncement | null = null;
      const changed = await store.change(
        (stored) => {
          const moved = withEditedSchedule(stored, wanted, { name: user?.name, userId: user?.id }, nowText());
          type = announcementTypeFor(stored, moved);
          return { ...moved, entryCode };
        },
        { deleteEmptySchedule: true },
      );
      const outcome = await maybePostScheduleAnnouncementToChat(changed, type);
      feedback.succeed(buildScheduleSaveSuccessMessage(outcome));
      feedback.closeSuccessModalsAfterDelay();
    }, uiText().saveErrorDefault);
  }

  async function saveEntryCodeFromActions(): Promise<void> {
    if (!match() || !scene.canManageResults()) return;
    await feedback.run(async () => {
      const entryCode = editableEntryCode().trim() || undefined;
      await store.change((stored) => ({ ...stored, entryCode }));
      feedback.succeed(uiText().saveSuccess);
      feedback.closeSuccessModalsAfterDelay();
    }, uiText().saveErrorDefault);
  }

  return {
    editMatchModalOpen: editMatchModalOpen.asReadonly(),
    entryCodeModalOpen: entryCodeModalOpen.asReadonly(),
    schedule: schedule.asReadonly(),
    editableEntryCode: editableEntryCode.asReadonly(),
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
      editableEntryCode.set(typedValue(event));
      feedback.clearSaveFeedback();
    },
    onScheduleAnnouncementEnabledChange: ({ target }: Event) =>
      scheduleAnnouncementEnabled.set(!(target instanceof HTMLInputElement) || target.checked),

    saveMatchToFirestore,
    saveEntryCodeFromActions,
  };
}
