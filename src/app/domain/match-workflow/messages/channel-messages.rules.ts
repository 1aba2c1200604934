import type { AppLanguage } from '../../../core/language/app-language';
import { paragraphs, type WorkflowMessage } from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

export function matchChatCreatedMessage(language: AppLanguage, players: string, slot: string): WorkflowMessage {
  const texts = workflowTexts[language];
  const about = `${texts.match(players)}\n${texts.currentSlot(slot)}`;
  return { kind: 'announcement', text: paragraphs(`💬 ${texts.chatCreatedTitle}`, about, texts.chatPurpose) };
}

export const channelArchivedMessage = (language: AppLanguage): WorkflowMessage => ({
  kind: 'channel_archived',
  text: workflowTexts[language].channelArchived,
});

export const channelReactivatedMessage = (language: AppLanguage): WorkflowMessage => ({
  kind: 'announcement',
  text: workflowTexts[language].channelReactivated,
});
