import { translateRoundLabel } from '../../core/language/competition-label.rules';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { dictionaryOrder } from '../../core/language/text-order';
import { chatScoreLabel } from '../../domain/match-workflow/messages/message-parts.rules';
import type { NextStep } from '../../domain/match-workflow/requests/next-step.rules';
import { sentResultsTexts } from '../../domain/match-workflow/sent-results.texts';
import { buildMatchSlotPrimary, matchPagePath, shownSlot, startValueOf } from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';

export type HomeAttentionTone = 'danger' | 'warning' | 'info';

/** A task of the user, or something that the user is waiting for. */
export interface HomeAttentionItem {
  readonly id: string;
  readonly title: string;
  readonly marker: string;
  readonly body: string;
  readonly tone: HomeAttentionTone;
  readonly link: readonly string[];
  readonly step?: NextStep;
  readonly query?: Readonly<Record<string, string>>;
}

export interface HomeAttentionGroup {
  readonly id: string;
  readonly title: string;
  readonly tone: HomeAttentionTone;
  readonly items: readonly HomeAttentionItem[];
}

export interface Waiting {
  readonly pendingReschedules: readonly Match[];
  readonly needingResult: readonly Match[];
  /** The user's result for a match, while it waits for a connection. */
  readonly sentScoreOf: (match: Match) => readonly MatchSetScore[] | undefined;
  readonly needingAcceptance: readonly Match[];
  readonly needingSubstitute: readonly Match[];
  readonly waitingForAdmin: readonly Match[];
  readonly unreadMessages: number;
  readonly stepsOf: (match: Match) => readonly NextStep[];
  /** The stored name of a round; undefined if it isn't loaded. */
  readonly roundNameOf: (roundId: string) => string | undefined;
}

/** The steps that deal with each kind of task. The match may wait for other steps, too. */
const answers = {
  reschedule: ['set_date', 'answer_date'],
  'submit-result': ['submit'],
  'sent-result': [],
  'accept-result': ['answer_result'],
  'choose-substitute': ['choose_substitute'],
  'waiting-admin': ['validate'],
} satisfies Record<string, readonly NextStep[]>;

export function buildAttentionItems(waiting: Waiting, words: HomeWords): HomeAttentionItem[] {
  const { language, shared, page } = words;
  const sentTexts = sentResultsTexts[language];
  const roundOf = ({ roundId }: Match) =>
    translateRoundLabel(waiting.roundNameOf(roundId) || roundId || page.round, language);
  const byDate = (matches: readonly Match[]) =>
    [...matches].sort((a, b) => startValueOf(a) - startValueOf(b) || dictionaryOrder(roundOf(a), roundOf(b)));
  const about = (kind: keyof typeof answers, match: Match, tone: HomeAttentionTone, title: string, body: string) => ({
    id: `${kind}:${match.id}`,
    title,
    marker: `${roundOf(match)} · ${shownSlot({ slotPrimary: buildMatchSlotPrimary(match, words) }, words)}`,
    body,
    tone,
    link: matchPagePath({ divisionId: match.divisionId, matchId: match.id }),
    step: answers[kind].find((step) => waiting.stepsOf(match).includes(step)),
  });

  const { pendingReschedules: reschedules, unreadMessages } = waiting;
  return [
    ...reschedules
      .slice(0, 1)
      .map((match) =>
        about(
          'reschedule',
          match,
          'warning',
          shared.attentionRescheduleTitle,
          shared.attentionRescheduleBody(reschedules.length),
        ),
      ),
    ...byDate(waiting.needingResult).map((match) => {
      const sent = waiting.sentScoreOf(match);
      return sent
        ? about('sent-result', match, 'info', sentTexts.notSent, sentTexts.waits(chatScoreLabel(sent)))
        : about('submit-result', match, 'danger', shared.attentionSubmitTitle, page.submitBody(roundOf(match)));
    }),
    ...byDate(waiting.needingAcceptance).map((match) => {
      const submitter = match.workflowMeta?.submittedByName?.trim() || page.somebody;
      return about('accept-result', match, 'warning', page.acceptTitle, page.acceptBody(submitter, roundOf(match)));
    }),
    ...byDate(waiting.needingSubstitute).map((match) =>
      about('choose-substitute', match, 'warning', page.substituteTitle, page.substituteBody(roundOf(match))),
    ),
    ...byDate(waiting.waitingForAdmin).map((match) =>
      about('waiting-admin', match, 'info', shared.attentionWaitingAdminTitle, page.waitingBody(roundOf(match))),
    ),
    ...(unreadMessages > 0
      ? [
          {
            id: 'messages',
            title: shared.attentionMessagesTitle,
            marker: 'Chat',
            body: shared.attentionMessagesBody(unreadMessages),
            tone: 'info' as const,
            link: ['/app/chats'],
          },
        ]
      : []),
  ];
}

/** Groups items with the same title and tone, in the order of their first appearance. */
export function groupAttentionItems(items: readonly HomeAttentionItem[]): HomeAttentionGroup[] {
  const groups = new Map<string, HomeAttentionItem[]>();
  for (const item of items) {
    const id = `${item.tone}:${item.title}`;
    groups.set(id, [...(groups.get(id) ?? []), item]);
  }
  return [...groups].flatMap(([id, [first, ...others]]) =>
    first ? [{ id, title: first.title, tone: first.tone, items: [first, ...others] }] : [],
  );
}
