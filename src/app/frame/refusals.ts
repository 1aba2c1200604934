import { effect, inject, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { caughtUp } from '../core/connection/caught-up';
import { known } from '../core/data/live-records';
import type { AppLanguage } from '../core/language/app-language';
import { getLeagueIdFromDivisionId } from '../core/names/competition-id.rules';
import { LeagueContextService } from '../core/selection/league-context.service';
import type { Unsent } from '../core/session/outbox';
import { pause } from '../core/tools/time';
import { ChatService } from '../domain/chat/chat.service';
import type { UnsentMessage } from '../domain/chat/messages/unsent-messages.topic';
import { chatScoreLabel } from '../domain/match-workflow/messages/message-parts.rules';
import { SentResultsService } from '../domain/match-workflow/sent-results.service';
import { sentResultsTexts } from '../domain/match-workflow/sent-results.texts';
import { MatchResultFlowService, type SentResult } from '../domain/matches/match-result-flow.service';
import { MatchService } from '../domain/matches/match.service';
import { DialogsService } from '../shared/dialogs.service';
import { refusedMessageQuestion } from '../shared/refused-message';

interface Refusable<T> {
  readonly sent: Signal<readonly Unsent<T>[]>;
  readonly markAsRead: (entry: Unsent<T>) => void;
}

/** Sends the submitted results that are not stored yet, and tells the user once about each refused result or message. */
export function tellRefusals(language: Signal<AppLanguage>): void {
  const router = inject(Router);
  const dialogs = inject(DialogsService);
  const matches = inject(MatchService);
  const results = inject(MatchResultFlowService);
  const leagues = inject(LeagueContextService);
  const chat = inject(ChatService);
  const messages = chat.unsent;
  const askAboutMessage = refusedMessageQuestion();
  // This service sends them as soon as it exists.
  inject(SentResultsService);

  async function isDeleted({ id, divisionId }: SentResult['match']): Promise<boolean> {
    await matches.refreshDivisionMatches(divisionId);
    return known(matches.answerForDivision(divisionId))?.every((match) => match.id !== id) ?? false;
  }

  /** The results of a league whose club is closed to the user still wait, so they are never refused. */
  function isLeagueGone(leagueId: string): boolean {
    const { leagues: open, former = [] } = leagues.context.access();
    return [...open, ...former].every(({ id }) => id !== leagueId);
  }

  async function tellResult({ match, score }: SentResult, refusal: string): Promise<void> {
    // The page of the match shows the reason itself.
    if (router.url.includes(`/match/${match.id}`)) return;
    const texts = sentResultsTexts[language()];
    const leagueId = getLeagueIdFromDivisionId(match.divisionId);
    await caughtUp();
    const isGone = isLeagueGone(leagueId);
    const reason = isGone ? texts.leagueGone : refusal;
    const question = { heading: texts.notSent, message: texts.refused(reason, chatScoreLabel(score)) };
    if (isGone || (await isDeleted(match))) {
      await dialogs.confirm({ ...question, confirm: texts.close });
      return results.clearOverride(match.id);
    }
    const isWanted = await dialogs.confirm({ ...question, confirm: texts.seeMatch, cancel: texts.later });
    if (!isWanted) return;
    // The match page only shows matches of the open league.
    leagues.selectLeagueById(leagueId);
    await router.navigate(['/app/league/division', match.divisionId, 'match', match.id]);
  }

  async function tellMessage({ id, message, file }: UnsentMessage, refusal: string): Promise<void> {
    // An open conversation, also in another tab, puts the text back into its field, and shows the reason itself.
    await pause(500);
    const isLeft = messages.refusedIn(message.channelId).some((refused) => refused.id === id && !refused.isRead);
    const text = message.text || (message.attachment?.name ?? '');
    if (!isLeft) return;
    await askAboutMessage({ ...message, text, file: file && (() => messages.files.read(file.id)) }, refusal);
    // A file can't return to a conversation that is closed to the user, and would fill the device.
    if (file && !untracked(() => chat.getChannelMembership(message.channelId)?.canRead)) messages.forget(id);
  }

  function follow<T>({ sent, markAsRead }: Refusable<T>, tell: (entry: Unsent<T>, refusal: string) => Promise<void>) {
    const told = new Set<number>();
    effect(() => {
      for (const entry of sent()) {
        const { place, refusal, isRead } = entry;
        if (refusal === undefined || isRead || told.has(place)) continue;
        told.add(place);
        void untracked(() => tell(entry, refusal)).then(() => markAsRead(entry));
      }
    });
  }
  follow(results.unsent, tellResult);
  follow({ sent: messages.refused, markAsRead: messages.markAsRead }, tellMessage);
}
