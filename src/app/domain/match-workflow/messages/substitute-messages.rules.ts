import type { AppLanguage } from '../../../core/language/app-language';
import { paragraphs, type MatchTeams, type WorkflowMessage } from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

export function substituteRequestedMessage(language: AppLanguage, name: string): WorkflowMessage {
  const texts = workflowTexts[language];
  const title = `🙋 ${texts.substituteRequestTitle}`;
  const text = paragraphs(title, texts.substituteRequestedBy(name), texts.partnerChooses, texts.substituteScoring);
  return { kind: 'substitute_requested', text };
}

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

/** The name of a match in the division channel: its players, or else the title of its own channel. */
export function matchNameInChannel(language: AppLanguage, match: MatchTeams | undefined, channelTitle: string): string {
  const sides = [match?.teamA, match?.teamB].map((team) =>
    [team?.player1Name, team?.player2Name]
      .map((name) => name?.trim())
      .filter(Boolean)
      .join(' / '),
  );
  if (sides.every(Boolean)) return sides.join(' vs ');
  return channelTitle.trim() || workflowTexts[language].thisMatch;
}

/** Stands for the partner if an admin chooses the substitute. */
export const anAdmin = (language: AppLanguage): string => workflowTexts[language].anAdmin;

export function substituteRequestBroadcast(
  language: AppLanguage,
  request: { readonly name: string; readonly partner: string; readonly match: string },
): WorkflowMessage {
  const texts = workflowTexts[language];
  return {
    kind: 'substitute_request_broadcast',
    text: paragraphs(
      `🙋 ${texts.substituteRequestTitle}`,
      texts.substituteRequestedIn(request.name, request.match),
      request.partner ? texts.namedPartnerAdds(request.partner) : texts.partnerAdds,
      texts.substituteRule,
    ),
  };
}

interface AssignedSubstitute {
  readonly name: string;
  readonly substitute: string;
  readonly replaced: string;
}

export function substituteAssignedMessage(
  language: AppLanguage,
  assignment: AssignedSubstitute & { readonly hasAccount: boolean },
): WorkflowMessage {
  const texts = workflowTexts[language];
  const { name, substitute, replaced, hasAccount } = assignment;
  return {
    kind: 'substitute_assigned',
    text: paragraphs(
      `✅ ${texts.substituteAssignedTitle}`,
      texts.assignedBy(name, substitute, replaced),
      (hasAccount ? texts.addedToChannel : texts.mustBeTold)(substitute),
      texts.assignedScoring(replaced, substitute),
    ),
  };
}

export function substituteAssignedBroadcast(
  language: AppLanguage,
  assignment: AssignedSubstitute & { readonly match: string },
): WorkflowMessage {
  const texts = workflowTexts[language];
  const { name, substitute, replaced, match } = assignment;
  return {
    kind: 'substitute_assigned_broadcast',
    text: paragraphs(
      `✅ ${texts.substituteAssignedTitle}`,
      texts.assignedIn(name, substitute, replaced, match),
      texts.assignedScoring(replaced, substitute),
    ),
  };
}

/** The message for the match's channel or, with `match`, for the division's channel. */
export function substituteWithdrawnMessage(language: AppLanguage, name: string, match?: string): WorkflowMessage {
  const texts = workflowTexts[language];
  return {
    kind: match === undefined ? 'announcement' : 'substitute_request_broadcast',
    text: paragraphs(
      `🙋 ${texts.substituteWithdrawnTitle}`,
      match === undefined ? texts.playsAfterAll(name) : texts.playsAfterAllIn(name, match),
    ),
  };
}

/** The message for the match's channel or, with `match`, for the division's channel. */
export function substituteReleasedMessage(
  language: AppLanguage,
  { name, substitute, replaced }: AssignedSubstitute,
  match?: string,
): WorkflowMessage {
  const texts = workflowTexts[language];
  return {
    kind: match === undefined ? 'announcement' : 'substitute_request_broadcast',
    text: paragraphs(
      `🙋 ${texts.substituteReleasedTitle}`,
      match === undefined
        ? texts.releasedBy(name, substitute, replaced)
        : texts.releasedIn(name, substitute, replaced, match),
      texts.partnerChooses,
    ),
  };
}

/**
 * Announces that a player can't play. `isRequestNew` is true if the report has created a substitute request, and false
 * if there was one already.
 */
export function absenceReportedMessage(language: AppLanguage, name: string, isRequestNew: boolean): WorkflowMessage {
  const texts = workflowTexts[language];
  const next = isRequestNew ? texts.absenceWithRequest : texts.absenceWithoutRequest;
  return { kind: 'absence_reported', text: paragraphs(`🚫 ${texts.absenceTitle}`, texts.absentPlayer(name), next) };
}
