import { computed, inject, signal, untracked } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import { clock } from '../../../core/tools/clock';
import { nowText } from '../../../core/tools/time';
import {
  asStep,
  rescheduleRejectedMessage,
  scheduleAnnouncedMessage,
  type ScheduleAnnouncement,
  systemMessageView,
} from '../../../domain/match-workflow/messages/match-workflow';
import { pendingScheduleRequest, proposalOf } from '../../../domain/match-workflow/requests/schedule-requests.rules';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { slotLabelOf } from '../../../domain/matches/match-words.rules';
import { MatchStepsService } from '../../../domain/match-workflow/match-steps.service';
import { matchHasStarted, refuseOvertaken } from '../../../domain/matches/match-changes.rules';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import { injectMatchQuestions } from '../../../shared/match-questions';
import { liveForm } from '../../../shared/live-form';
import type { MatchChatTopic } from '../match-chat.topic';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import type { MatchLabelsTopic } from '../match-labels.topic';
import type { MatchSceneTopic } from '../match-scene.topic';
import {
  checkMovedMatch,
  endFrom,
  fieldsOf,
  getScheduleAnnouncementType,
  getScheduleFieldsChanged,
  hasMatchScheduleChanged,
  scheduleIn,
  scheduleOf,
  withEditedSchedule,
  withEditedSlot,
  withKeptSchedule,
  type EditedSchedule,
} from './schedule.rules';
import { typedValue } from '../typed-value';

type ScheduleAnnouncementOutcome = 'none' | 'skipped' | 'failed' | 'posted';

export type MatchScheduleTopic = ReturnType<typeof matchScheduleTopic>;

/** The time, court and door code of the match. Managers edit them, and the match's channel announces changes. */
export function matchScheduleTopic(
  scene: MatchSceneTopic,
  labels: MatchLabelsTopic,
  feedback: MatchFeedbackTopic,
  chat: MatchChatTopic,
) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const people = inject(MatchPeopleService);
  const questions = injectMatchQuestions();
  const { match, uiText, sentences, language } = scene;
  const editMatchModalOpen = signal(false);
  const entryCodeModalOpen = signal(false);
  const scheduleAnnouncementEnabled = signal(true);

  const form = liveForm(() => fieldsOf(scheduleOf(match())));
  let isEndTyped = false;
  const typedEntryCode = signal<string | undefined>(undefined);
  const schedule = computed(() => scheduleIn(form.value()));
  const editableEntryCode = computed(() => typedEntryCode() ?? match()?.entryCode ?? '');

  const hasUnsavedScheduleChanges = computed(() => {
    const shown = match();
    return shown !== null && getScheduleFieldsChanged(shown, schedule());
  });
  const hasUnsavedEntryCodeChanges = computed(() => (match()?.entryCode ?? '') !== editableEntryCode().trim());

  /** The day that a player has requested, and how many of the others agree. */
  const request = computed(() => {
    const shown = match();
    // Ignore the request once the match has a result, because then it can't be moved.
    const isAsked = shown && isPendingMatchReschedule(shown) && !matchHasStarted(shown) && !scene.isUnplayed();
    const proposal = isAsked ? proposalOf(shown) : undefined;
    if (!proposal) return undefined;
    const { requestedDate, playersAccepted, noFreeCourt } = sentences();
    const asked = pendingScheduleRequest(scene.requests());
    return {
      proposal,
      label: requestedDate,
      slot: slotLabelOf(
        { scheduledDate: proposal.date, scheduledStartTime: proposal.startTime, scheduledEndTime: proposal.endTime },
        language(),
        { date: '', time: '' },
      ),
      note: asked ? playersAccepted(asked.approvals, asked.required) : '',
      noFreeCourt,
      isAgreed: !!asked && asked.approvals >= asked.required,
    };
  });
  /** The requested day, if the page has filled it in. Closing the dialog discards it, unless the user changed it. */
  let offered: unknown;

  function discard(): void {
    form.discard();
    isEndTyped = false;
    offered = undefined;
  }

  function edit(changes: Partial<EditedSchedule>): void {
    isEndTyped ||= changes.endTime !== undefined;
    const goesWithStart = changes.startTime !== undefined && !isEndTyped;
    const end = goesWithStart ? { endTime: endFrom(changes.startTime, scheduleOf(match())) } : {};
    form.edit(fieldsOf({ ...schedule(), ...changes, ...end }));
    isEndTyped &&= 'slot' in form.edits();
    feedback.clearSaveFeedback();
  }

  const announcementTypeFor = (before: Match, after: Match): ScheduleAnnouncement | null =>
    scene.canManageMatch() ? getScheduleAnnouncementType(before, after) : null;

  const scheduleAnnouncementTypePreview = computed(() => {
    const shown = match();
    return shown && announcementTypeFor(shown, withEditedSlot(shown, schedule()));
  });

  /** The message that saving would post, as the chat shows it. */
  const getScheduleAnnouncementPreviewMessage = computed(() => {
    const [shown, type] = [match(), scheduleAnnouncementTypePreview()];
    if (!shown || !type) return '';
    const { kind, text } = announcement(type, withEditedSchedule(shown, schedule(), {}, untracked(nowText)));
    const view = systemMessageView(language(), { systemKind: kind, text });
    return `${view.icon} ${view.text}`;
  });

  const announcement = (type: ScheduleAnnouncement, changed: Match) =>
    scheduleAnnouncedMessage(language(), type, people.withNamesOfNow(changed), labels.placeLabel());

  function buildScheduleSaveSuccessMessage(outcome: ScheduleAnnouncementOutcome): string {
    const saved = scene.firebaseConfigured ? uiText().saveSuccess : uiText().scheduleLocalSaveSuccess;
    return outcome === 'none' ? saved : `${saved} ${sentences().announcement[outcome]}`;
  }

  /** Says that nothing has changed, but not after a double tap: its first tap has saved the changes. */
  function sayNothingChanged(): void {
    if (!feedback.saveMessage()) feedback.fail(sentences().nothingChanged);
  }

  /** Applies the typed fields to the match as it is stored now. */
  async function storeSchedule(shown: Match): Promise<{ stored: Match; outcome: ScheduleAnnouncementOutcome }> {
    const user = scene.currentUser();
    const editor = { name: user?.name, userId: user?.id };
    const [edited, entryCode] = [form.edits(), typedEntryCode()];
    const wasOffered = offered !== undefined;
    const isAnnounced = scheduleAnnouncementEnabled();
    const willTell = isAnnounced && scheduleAnnouncementTypePreview() !== null;
    let type: ScheduleAnnouncement | null = null;
    let isTold = false;

    const stored = await steps.changeAndTell(
      {
        match: shown,
        channel: (willTell && chat.ensureCurrentMatchChatChannel(shown)) || undefined,
        whenTold: () => void (isTold = true),
      },
      (latest, now) => {
        const found = fieldsOf(scheduleOf(latest));
        if (form.isOvertaken('slot', found.slot) || form.isOvertaken('courtName', found.courtName))
          refuseOvertaken(latest);
        const moved = withEditedSchedule(latest, scheduleIn({ ...found, ...edited }), editor, now);
        checkMovedMatch(latest, moved, clock.now());
        type = announcementTypeFor(latest, moved);
        const decided = wasOffered ? withKeptSchedule(moved, editor, now) : moved;
        return entryCode === undefined ? decided : { ...decided, entryCode: entryCode.trim() || undefined };
      },
      (changed, channelId) => {
        // Tell the player who asked for another day that the match keeps its slot.
        if (isPendingMatchReschedule(shown) && changed.rescheduleMeta?.status === 'rejected') {
          return [
            { ...rescheduleRejectedMessage(language(), changed), ...asStep.scheduleRejected(channelId, changed) },
          ];
        }
        return type && isAnnounced ? [{ ...announcement(type, changed), ...asStep.scheduled(channelId, changed) }] : [];
      },
    );
    [isEndTyped, offered] = [false, undefined];
    typedEntryCode.set(undefined);
    return { stored, outcome: !type ? 'none' : !isAnnounced ? 'skipped' : isTold ? 'posted' : 'failed' };
  }

  async function saveMatchToFirestore(): Promise<void> {
    const [shown, league] = [match(), scene.selectedLeague()];
    if (!shown || !scene.canShowManualSave()) return;
    // If the user restores the current day, the request is rejected. Save that, although no field has changed.
    if (!hasUnsavedScheduleChanges() && !hasUnsavedEntryCodeChanges() && !offered) return sayNothingChanged();
    await feedback.run(async () => {
      const moved = withEditedSlot(shown, schedule());
      // Before the question about the court, too.
      checkMovedMatch(shown, moved, clock.now());
      const isElsewhere = hasMatchScheduleChanged(shown, moved);
      let outcome: ScheduleAnnouncementOutcome = 'none';
      const store = async () => {
        const done = await form.save(() => storeSchedule(shown));
        outcome = done.outcome;
        return done.stored;
      };
      const end = isElsewhere && league ? await questions.takeCourt(league, moved, language(), store) : await store();
      if (end === 'declined') return;
      // Keep the dialog open: the user has just read that the court is shared, and may want to move the match again.
      if (end === 'shared') {
        if (outcome !== 'none') feedback.succeed(sentences().announcement[outcome]);
        return;
      }
      feedback.succeed(buildScheduleSaveSuccessMessage(outcome));
      feedback.closeSuccessModalsAfterDelay();
    }, uiText().saveErrorDefault);
  }

  async function saveEntryCodeFromActions(): Promise<void> {
    const shown = match();
    if (!shown || !scene.canManageMatch()) return;
    if (!hasUnsavedEntryCodeChanges()) return sayNothingChanged();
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
    hasUnsavedScheduleChanges,
    hasUnsavedEntryCodeChanges,
    scheduleAnnouncementTypePreview,
    getScheduleAnnouncementPreviewMessage,

    openEditMatchModalFromActions(): void {
      if (form.isAnyOvertaken()) discard();
      editMatchModalOpen.set(true);
    },
    closeEditMatchModal(): void {
      if (form.value() === offered) discard();
      editMatchModalOpen.set(false);
    },
    offer(fill: () => void): void {
      fill();
      offered = form.value();
    },
    request,
    openEntryCodeModalFromActions(): void {
      feedback.clearSaveFeedback();
      entryCodeModalOpen.set(true);
    },
    closeEntryCodeModal(): void {
      typedEntryCode.set(undefined);
      entryCodeModalOpen.set(false);
    },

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
