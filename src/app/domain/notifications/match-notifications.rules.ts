import type { AppLanguage } from '../../core/language/app-language';
import { translateRoundLabel } from '../../core/language/competition-label.rules';
import type { Match } from '../../core/data/matches/match.record';
import type { SubstituteRelease } from '../../core/data/matches/substitute-release.record';
import { naturalOrder, timeOf } from '../../core/language/text-order';
import { calledPairs } from '../../core/names/called-names.rules';
import { slotLabelOf } from '../matches/match-words.rules';
import { isMatchReadyForResult, matchEnd, matchStart } from '../matches/match-time.rules';
import { lookOf, type AppNotificationKind, type FoundNotification } from './app-notification';
import { notificationTexts } from './notification.texts';

export interface OwnMatch {
  readonly match: Match;
  readonly round: string | undefined;
  /** True if the user has to confirm a submitted result, false if only others have to; undefined if there is none. */
  readonly mustConfirm: boolean | undefined;
}

/** The notifications for the user's own matches that need a result or its confirmation. */
export function buildMatchStateNotifications(
  language: AppLanguage,
  leagueId: string,
  matches: readonly OwnMatch[],
  now: Date,
): FoundNotification[] {
  return [...matches]
    .sort((a, b) => startOf(a) - startOf(b) || naturalOrder(a.round ?? '', b.round ?? ''))
    .map((own) => {
      const kind = stateKindOf(own, now);
      return kind && createMatchStateNotification(language, leagueId, kind, own, now);
    })
    .filter((notification) => notification !== undefined);
}

const startOf = ({ match }: OwnMatch): number => matchStart(match)?.getTime() ?? Number.MAX_SAFE_INTEGER;

type MatchStateKind = Extract<
  AppNotificationKind,
  'submit_match_result' | 'confirm_submitted_result' | 'waiting_admin_result'
>;

function stateKindOf({ match, mustConfirm }: OwnMatch, now: Date): MatchStateKind | undefined {
  if (isMatchReadyForResult(match, now)) return 'submit_match_result';
  if (match.status !== 'submitted' || mustConfirm === undefined) return undefined;
  return mustConfirm ? 'confirm_submitted_result' : 'waiting_admin_result';
}

function createMatchStateNotification(
  language: AppLanguage,
  leagueId: string,
  kind: MatchStateKind,
  { match, ...own }: OwnMatch,
  now: Date,
): FoundNotification {
  const texts = notificationTexts[language];
  const submittedAt = match.workflowMeta?.submittedAt;
  // A submission time in the future, as from a wrong clock, must not keep the notification on top.
  const isSubmitted = match.status === 'submitted' && timeOf(submittedAt) <= now.getTime();
  const round = translateRoundLabel(own.round || texts.round, language);
  const submitter = match.workflowMeta?.submittedByName?.trim() || texts.aPlayer;
  const words: Record<MatchStateKind, readonly [title: string, body: string]> = {
    submit_match_result: [texts.resultToSubmit, texts.matchNeedsResult(round)],
    confirm_submitted_result: [texts.resultToConfirm, texts.confirmResult(submitter, round)],
    waiting_admin_result: [texts.waitingForAdmin, texts.resultWaits(round)],
  };
  const [title, body] = words[kind];
  return {
    ...lookOf(kind),
    // A corrected result is news, also for users who have read or deleted the notification about the first one.
    id: [kind, leagueId, match.divisionId, match.id, match.status === 'submitted' && submittedAt]
      .filter(Boolean)
      .join(':'),
    title,
    body,
    meta: round,
    divisionId: match.divisionId,
    matchId: match.id,
    createdAt: (isSubmitted && submittedAt) || (matchEnd(match) ?? now).toISOString(),
  };
}

/** The notification that the user no longer plays as a substitute. */
export function buildSubstituteReleaseNotification(
  language: AppLanguage,
  release: SubstituteRelease,
): FoundNotification {
  const { id, leagueId, divisionId, matchId, players, replacedPlayerName, scheduledDate, createdAt } = release;
  const title = notificationTexts[language].playsNoLongerFor(replacedPlayerName);
  return {
    ...lookOf('substitute_released'),
    id,
    title,
    body: scheduledDate ? slotLabelOf(release, language, { date: '', time: '—' }) : `${title}.`,
    meta: calledPairs(players),
    leagueId,
    divisionId,
    matchId,
    createdAt,
  };
}
