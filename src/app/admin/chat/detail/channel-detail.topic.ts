import { computed, inject, signal } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { failureText } from '../../../core/connection/failure-text';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { KeptInputService } from '../../../core/session/kept-input';
import { nowText } from '../../../core/tools/time';
import { ChatService } from '../../../domain/chat/chat.service';
import { FriendlyMatchService } from '../../../domain/friendly-matches/friendly-match.service';
import { channelReactivatedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { LeagueUiTextService } from '../../../i18n/league-ui-text.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { canArchiveAdminChatChannel, canPermanentlyDeleteAdminChatChannel } from '../channels/channel-rights.rules';
import { titledChannels } from '../channels/channel-sections.rules';
import type { LeagueRostersTopic } from '../channels/league-rosters.topic';
import type { ChatSectionTopic } from '../chat-section.topic';
import { channelInLanguage } from '../../../domain/chat/channels/division-subtitle.rules';
import { buildAdminChatChannelDetail } from './channel-detail.rules';

export type ChannelDetailTopic = ReturnType<typeof channelDetailTopic>;

/** The details of one channel, and what an admin can do with it. */
export function channelDetailTopic(section: ChatSectionTopic, rosters: LeagueRostersTopic) {
  const chat = inject(ChatService);
  const friendlyMatches = inject(FriendlyMatchService);
  const seasons = inject(SeasonContextService);
  const dialogs = inject(DialogsService);
  const inputs = inject(KeptInputService);
  const { currentUser } = inject(CurrentUserService);
  const uiTexts = inject(LeagueUiTextService);
  const { texts, permissions } = section;
  const detailId = signal<string | null>(null);
  const loadingId = signal<string | null>(null);
  const shown = computed(() => section.findChannel(detailId()));
  const nameOf = ({ id, leagueId, title }: ChatChannel): string => {
    const ofLeague = section.channels().filter((channel) => channel.leagueId === leagueId);
    return titledChannels(ofLeague, seasons).find(({ channel }) => channel.id === id)?.name ?? title;
  };

  /** Archived channels have no listener, so their last messages are loaded here. */
  async function loadAdminChatRecentMessages(channelId: string): Promise<void> {
    loadingId.set(channelId);
    await chat.ensureLatestMessagesForChannel(channelId);
    if (loadingId() === channelId) loadingId.set(null);
  }

  function closeAdminChatChannelDetails(): void {
    detailId.set(null);
    loadingId.set(null);
  }

  return {
    shown,
    closeAdminChatChannelDetails,

    detail: computed(() => {
      const channel = shown();
      return (
        channel &&
        buildAdminChatChannelDetail(channel, {
          name: nameOf(channel),
          leagues: section.leagues(),
          divisions: rosters.divisionsOf(channel.leagueId),
          messages: channel.status === 'archived' ? chat.getMessagesForChannelId(channel.id) : [],
          permissions: permissions(),
          texts: texts(),
          language: section.language(),
        })
      );
    }),
    isLoadingMessages: computed(() => loadingId() !== null && loadingId() === detailId()),
    whyMessagesNotLoaded: computed(() => {
      const channel = shown();
      return channel && chat.isConversationUnknown(channel.id) ? chat.getReasonForLeague(channel.leagueId) : null;
    }),

    openAdminChatChannelDetailsFromList(channelId: string): void {
      const channel = section.findChannel(channelId);
      if (!channel) return;
      detailId.set(channelId);
      loadingId.set(null);
      section.clearAdminChatFeedback();
      if (channel.status === 'archived') void loadAdminChatRecentMessages(channelId);
    },

    async toggleAdminChatDetailArchiveStateFromModal(): Promise<void> {
      const channel = shown();
      if (!channel || !section.allows(canArchiveAdminChatChannel(channel, permissions()))) return;
      const isArchived = channel.status === 'archived';
      await section.save(async () => {
        await chat.updateChatChannel({
          ...channel,
          status: isArchived ? 'active' : 'archived',
          archivedAt: isArchived ? undefined : nowText(),
          archivedByUserId: isArchived ? undefined : currentUser()?.id,
        });
        if (isArchived && channel.type === 'match') {
          const { text, kind } = channelReactivatedMessage(section.language());
          // Ignore a failure of this message: the channel is already active again.
          void chat.sendSystemMessage(channel.id, text, kind).catch(() => undefined);
        }
        return texts().outcome.updated;
      }, texts().outcome.updateFailed);
    },

    async deleteAdminChatChannelFromModal(): Promise<void> {
      const channel = shown();
      if (!channel || !section.allows(canPermanentlyDeleteAdminChatChannel(channel, permissions()))) return;
      if (!section.isConfigured) return section.showError(uiTexts.getTexts(section.language()).exportMissingText);
      const { deletion, detail, form, outcome } = texts();
      const { title } = channelInLanguage(channel, section.language());
      const games = await friendlyMatches.findMatchesOnlyIn(channel.id).catch((error: unknown) => {
        section.showError(failureText(error, outcome.deleteFailed));
      });
      if (!games) return;
      const isSure = await dialogs.confirm({
        heading: deletion.heading,
        message: [deletion.message(title), games.length > 0 && deletion.games(games.length)].filter(Boolean).join('\n'),
        confirm: detail.delete,
        cancel: form.cancel,
        destructive: true,
      });
      if (!isSure) return;
      await section.save(async () => {
        await chat.deleteChannel(channel.id);
        inputs.forget(channel.id);
        return outcome.deleted(title);
      }, outcome.deleteFailed);
    },
  };
}
