import { computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { backTopic, type BackStep } from './back.topic';
import { channelInfoTopic } from './channels/channel-info.topic';
import { channelSelectionTopic } from './channels/channel-selection.topic';
import { notificationLevelTopic } from './channels/notification-level.topic';
import { chatLiveTopic } from './chat-live.topic';
import { chatNoticesTopic } from './chat-notices.topic';
import { chatRequestsTopic, type ChatRequest } from './chat-requests.topic';
import { chatSceneTopic } from './chat-scene.topic';
import { chatViewTopic } from './chat-view.topic';
import { composerTopic } from './composer/composer.topic';
import { conversationTopic } from './conversation/conversation.topic';
import { friendlyMatchesTopic } from './friendly/friendly-matches.topic';
import { layersTopic } from './layers.topic';
import { archivingTopic } from './match-actions/archiving.topic';
import { askedFirstTopic } from './match-actions/asked-first.topic';
import { channelMatchTopic } from './match-actions/channel-match.topic';
import { dateProposalTopic } from './match-actions/date-proposal.topic';
import { quickActionsTopic } from './match-actions/quick-actions.topic';
import { resultAgreementTopic } from './match-actions/result-agreement.topic';
import { substitutesTopic } from './match-actions/substitutes.topic';
import { messageActionsTopic } from './messages/message-actions.topic';
import { preloadAvatars } from './people/preload-avatars';
import { namesInChannelTopic } from './people/names-in-channel.topic';
import { picturesTopic } from './pictures/pictures.topic';

export type ChatsTopic = ReturnType<typeof chatsTopic>;

/** All topics of the page, for its child components. */
export function chatsTopic() {
  const router = inject(Router);
  const scene = chatSceneTopic();
  const view = chatViewTopic(scene.resetKey);
  const request = signal<ChatRequest | undefined>(undefined);
  const selection = channelSelectionTopic(scene, view, () => (request()?.isAwaited ? request()?.channelId : '') ?? '');
  const notices = chatNoticesTopic(selection.activeChannelId);
  const layers = layersTopic(selection.activeChannelId);
  const conversation = conversationTopic(scene, selection);
  const names = namesInChannelTopic(scene, selection);
  const composer = composerTopic(scene, view, selection, layers, notices);
  const actions = messageActionsTopic(scene, selection, layers, composer, notices);
  const requests = chatRequestsTopic(request, scene, view, selection, conversation.focusChatActionMessage);
  const live = chatLiveTopic(scene, view, selection, notices);
  const pictures = picturesTopic(selection.activeChannelId);
  const friendly = friendlyMatchesTopic(scene, selection, conversation, composer, layers);
  const match = channelMatchTopic(scene, selection);
  const notifications = notificationLevelTopic(scene, selection, layers, match);
  const substitutes = substitutesTopic(scene, selection, match, notices);
  const result = resultAgreementTopic(scene, selection, match, notices, substitutes);
  const schedule = dateProposalTopic(scene, selection, match, notices);
  const askFirst = askedFirstTopic(scene, match, notices);
  const archiving = archivingTopic(scene, match, notices);
  const quickActions = quickActionsTopic(scene, view, match, result, schedule, substitutes, archiving, askFirst);
  const info = channelInfoTopic(scene, selection);
  preloadAvatars(view, selection);

  /** Returns to the list, or to the match if its archived chat was opened from there. */
  function closeMobileConversation(): void {
    const { divisionId, matchId } = selection.archivedHistoryChannel() ?? {};
    const isFromMatch = selection.archivedHistoryChannelId() !== '' && divisionId && matchId;
    layers.close();
    composer.mentions.closeMentionPicker();
    requests.forget();
    view.mobileConversationOpen.set(false);
    selection.leaveLostChannel();
    if (!isFromMatch) return;
    selection.leaveHistory();
    void router.navigate(['/app/league/division', divisionId, 'match', matchId]);
  }

  const dialog = (subject: () => unknown, close: () => void): BackStep => ({ isOpen: () => !!subject(), close });
  const matchDialogs = [
    dialog(substitutes.substitutePickerRequest, substitutes.closeSubstitutePicker),
    dialog(result.matchResultModalOpen, result.closeMatchResultModal),
    dialog(schedule.matchScheduleModalOpen, schedule.closeMatchScheduleModal),
  ];
  const cancellation = dialog(friendly.friendlyMatchCancelTarget, friendly.closeFriendlyMatchCancelDialog);
  const back = backTopic({
    dialogs: [
      dialog(composer.attachmentRejectedDialog, composer.closeAttachmentRejectedDialog),
      dialog(actions.messageDeleteDialog, actions.closeDeleteMessageDialog),
      dialog(actions.messageReportDialog, actions.closeReportMessageDialog),
      dialog(actions.reactionDetailsDialog, actions.closeReactionDetailsDialog),
      ...matchDialogs,
      cancellation,
      dialog(info.channelInfoPanelOpen, info.closeChannelInfoPanel),
      dialog(layers.layer, layers.close),
    ],
    creation: friendly.creation,
    view,
    conversation,
    composer,
    pictures,
    closeMobileConversation,
  });

  return {
    scene,
    view,
    selection,
    notices,
    layers,
    conversation,
    names,
    composer,
    actions,
    notifications,
    requests,
    live,
    pictures,
    friendly,
    match,
    result,
    schedule,
    substitutes,
    askFirst,
    quickActions,
    info,
    back,
    closeMobileConversation,
    matchDialogs,
    friendlyMatchDialogs: [
      cancellation,
      dialog(friendly.creation.friendlyMatchModalOpen, friendly.creation.closeFriendlyMatchCreateModal),
      dialog(pictures.friendlyMatchImagePreview, pictures.closeFriendlyMatchImagePreview),
    ],
    /** Whether there is a floating button over the end of the messages. */
    offersActions: computed(() => match.canShowMatchQuickActions() || friendly.canCreateFriendlyMatchInActiveChannel()),
    openMessageSearch(): void {
      info.closeChannelInfoPanel();
      layers.close();
      conversation.openMessageSearch();
    },
    /** For a selection by the user, which cancels the pending request of a link or notification. */
    selectChannel(channel: ChatChannel): void {
      requests.forget();
      selection.selectChannel(channel);
    },
  };
}
