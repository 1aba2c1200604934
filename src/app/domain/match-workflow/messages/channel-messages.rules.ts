import type { AppLanguage } from '../../../core/language/app-language';
import type { WorkflowMessage } from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

export const channelArchivedMessage = (language: AppLanguage): WorkflowMessage => ({
  kind: 'channel_archived',
  text: workflowTexts[language].channelArchived,
});

export const channelReactivatedMessage = (language: AppLanguage): WorkflowMessage => ({
  kind: 'announcement',
  text: workflowTexts[language].channelReactivated,
});
