import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { ChatMessageReport, ChatMessageReportStatus } from '../../../core/data/chat/chat-message-report.record';
import type { ChatModerationLog } from '../../../core/data/chat/chat-moderation-log.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { nowText } from '../../../core/tools/time';
import { ChatService } from '../../../domain/chat/chat.service';
import { OpenReportsService } from '../../../shared/admin-work/open-reports.service';
import type { ChatSectionTopic } from '../chat-section.topic';
import { mapAdminChatDeletedLogItem, mapAdminChatReportListItem } from './moderation.rules';
import { moderationTexts } from './moderation.texts';

const moderationTabs = ['open_reports', 'resolved_reports', 'deleted_messages'] as const;
type ModerationTab = (typeof moderationTabs)[number];

interface Loaded {
  /** The reports of messages, newest first. */
  readonly reports: readonly ChatMessageReport[];
  readonly deletions: readonly ChatModerationLog[];
}

const nothingYet: Loaded = { reports: [], deletions: [] };

export type ModerationTopic = ReturnType<typeof moderationTopic>;

/** Reported and deleted messages of the selected league. They are only loaded on request. */
export function moderationTopic(section: ChatSectionTopic) {
  const reader = inject(FirebaseReadService);
  const chat = inject(ChatService);
  const data = injectDataService();
  const counted = inject(OpenReportsService);
  const { currentUser } = inject(CurrentUserService);
  const texts = computed(() => moderationTexts[section.language()]);

  // The lists stay until the next load, also if another league is selected meanwhile.
  const loaded = signal(nothingYet);
  const error = signal<string | null>(null);
  const loading = oneAtATime(error);
  const tab = signal<ModerationTab>('open_reports');
  const update = oneAtATime(error);
  const selectedId = signal<string | null>(null);

  const around = computed(() => ({
    language: section.language(),
    texts: texts(),
    titleOf: (channelId: string) => chat.getChannelById(channelId)?.title ?? channelId,
    canRead: (channelId: string) => chat.getChannelMembership(channelId)?.canRead === true,
  }));
  const reports = computed(() => loaded().reports.map((report) => mapAdminChatReportListItem(report, around())));
  const deletions = computed(() => loaded().deletions.map((log) => mapAdminChatDeletedLogItem(log, around())));
  const openReports = computed(() => reports().filter(({ status }) => status === 'open'));
  const resolvedReports = computed(() => reports().filter(({ status }) => status !== 'open'));

  /** Updates the count in the dashboard's menu. */
  const updateOpenReportCount = (leagueId: string): void => counted.tell(leagueId, openReports().length);

  async function loadAdminChatModerationLogs(): Promise<void> {
    const leagueId = section.selectedLeague()?.id;
    if (!leagueId) return;
    await loading.run(async () => {
      const [found, logs] = await Promise.all([
        reader.getChatMessageReportsForLeague(leagueId),
        reader.getChatModerationLogsForLeague(leagueId),
      ]);
      // Load the channels of the messages for their names: many of these channels are archived.
      await chat.ensureChannels([...found, ...logs].map(({ channelId }) => channelId)).catch(() => undefined);
      loaded.set({ reports: found, deletions: logs });
      updateOpenReportCount(leagueId);
    }, texts().loadFailed);
  }

  async function updateAdminChatReportStatusFromList(
    reportId: string,
    status: Exclude<ChatMessageReportStatus, 'open'>,
  ): Promise<void> {
    const report = loaded().reports.find(({ id }) => id === reportId);
    if (!report) return;
    const reviewer = { userId: currentUser()?.id, name: currentUser()?.name };
    await update.run(async () => {
      await (await data()).updateChatMessageReportStatus(report, status, reviewer);
      const decided = { ...report, status, reviewedByName: reviewer.name || 'Admin', reviewedAt: nowText() };
      loaded.update(({ reports: held, ...others }) => ({
        ...others,
        reports: held.map((other) => (other.id === reportId ? decided : other)),
      }));
      updateOpenReportCount(report.leagueId);
      selectedId.set(null);
      section.showResult({ message: texts().decided[status] });
    }, texts().updateFailed);
  }

  return {
    texts,
    tab: tab.asReadonly(),
    tabs: computed(() => {
      const counts: Record<ModerationTab, number> = {
        open_reports: openReports().length,
        resolved_reports: resolvedReports().length,
        deleted_messages: deletions().length,
      };
      return moderationTabs.map((id) => ({ id, label: texts().tabs[id], count: counts[id] }));
    }),
    /** The number of open reports. It is also known before the reports are loaded. */
    openReportCount: computed(() => counted.countByLeague().get(section.selectedLeague()?.id ?? '') ?? 0),
    reports: computed(() => (tab() === 'open_reports' ? openReports() : resolvedReports())),
    deletions,
    loading: loading.busy,
    error: error.asReadonly(),
    /**
     * The error if nothing was loaded. The section shows it, because an empty list would look as if there were no
     * reports.
     */
    whyNotLoaded: computed(() => (loaded() === nothingYet ? error() : null)),
    isUpdating: update.busy,
    selectedReport: computed(() => reports().find(({ id }) => id === selectedId())),
    selectedDeletion: computed(() => deletions().find(({ id }) => id === selectedId())),
    loadAdminChatModerationLogs,
    updateAdminChatReportStatusFromList,
    openDetails: (id: string) => selectedId.set(id),
    closeAdminChatModerationDetail: () => selectedId.set(null),

    selectAdminChatModerationTabFromTabs(id: string): void {
      const wanted = moderationTabs.find((known) => known === id);
      if (!wanted) return;
      tab.set(wanted);
      selectedId.set(null);
    },
  };
}
