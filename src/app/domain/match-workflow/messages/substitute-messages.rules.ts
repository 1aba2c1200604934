import type { AppLanguage } from '../../../core/language/app-language';
import { paragraphs, type WorkflowMessage } from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

/** Requests a substitute for a player whom an admin has removed from the season or the club. */
export function withdrawnPlayerMessage(language: AppLanguage, name: string, partner: string): WorkflowMessage {
  const texts = workflowTexts[language];
  return {
    kind: 'substitute_requested',
    text: paragraphs(
      `🙋 ${texts.substituteRequestTitle}`,
      texts.substituteNeededFor(name),
      partner ? texts.namedPartnerChooses(partner) : texts.partnerChooses,
      texts.withdrawalScoring,
    ),
  };
}

/** Stands for the partner if an admin chooses the substitute. */
export const anAdmin = (language: AppLanguage): string => workflowTexts[language].anAdmin;
