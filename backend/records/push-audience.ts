import type { FriendlyMatchNotificationKind } from '../../src/app/core/data/matches/friendly-match.record';
import type { MatchStatus } from '../../src/app/core/data/matches/match.record';
import type { ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { isOpenToResult } from '../../src/app/domain/matches/match-list.rules';
import type { MatchPerson } from './match-players';

/** The notification level of a channel. Undefined if the user has not chosen one. */
export type PushLevel = 'all' | 'mentions' | 'muted' | undefined;

/** A person who could get a push. */
export interface Receiver {
  readonly level: PushLevel;
  readonly isMentioned?: boolean;
  /** The receiver as a player of the match, if the push is about one. */
  readonly player?: MatchPerson;
  /** Whether the receiver has one of these permissions in the club. */
  readonly may?: (...permissions: readonly string[]) => boolean;
}

/** A step of a match, with the ids of the players whom it names. */
export interface MatchNews {
  readonly replacedId: string;
  readonly substituteId: string;
  readonly players: readonly MatchPerson[];
}

type Rule = (receiver: Receiver, news: MatchNews) => boolean;

const isOnCourt = ({ isReplaced, hasLeft }: MatchPerson): boolean => !isReplaced && !hasLeft;
const plays = ({ player }: Receiver): boolean => player !== undefined && isOnCourt(player);
/** Players, and admins who want every message of this match. */
const follows = (receiver: Receiver): boolean => plays(receiver) || receiver.level === 'all';
/** Without an account for each of the four players, an agreement is never complete. */
const canAgree = ({ players }: MatchNews): boolean => players.filter(isOnCourt).length === 4;
const isPartner = (player: MatchPerson, { replacedId }: MatchNews): boolean =>
  isOnCourt(player) && player.partnerIds.includes(replacedId);

const decidesResults = ({ may }: Receiver): boolean => may?.('matches', 'overview') === true;
const setsDates = ({ may }: Receiver): boolean => may?.('matches') === true;
const choosesPlayers = ({ may }: Receiver): boolean => may?.('matches', 'movePlayers') === true;

const isOfTeam: Rule = ({ player }, news) =>
  player !== undefined && ([news.replacedId, news.substituteId].includes(player.playerId) || isPartner(player, news));

/**
 * Who gets a push for a step of a match: its players for what they must answer or know, and admins for what waits for
 * them. The other steps only appear in the app.
 */
const matchSteps = {
  chat_begun: undefined,
  schedule_requested: (receiver, news) => follows(receiver) || (!canAgree(news) && setsDates(receiver)),
  schedule_approved: undefined,
  schedule_approved_by_all: setsDates,
  schedule_set: follows,
  schedule_rejected: follows,
  result_submitted: (receiver, news) => follows(receiver) || (!canAgree(news) && decidesResults(receiver)),
  result_approved: undefined,
  result_approved_by_all: decidesResults,
  result_rejected: follows,
  result_final: follows,
  substitute_requested: (receiver, news) =>
    news.players.some((player) => isPartner(player, news))
      ? receiver.player !== undefined && isPartner(receiver.player, news)
      : choosesPlayers(receiver),
  substitute_assigned: isOfTeam,
  substitute_withdrawn: undefined,
  // The former substitute gets a notification of their own, because they can't read the channel any more.
  substitute_released: isOfTeam,
  absence_reported: undefined,
} satisfies Record<ToldStep['happened'], Rule | undefined>;

type Steps = typeof matchSteps;
export type PushedStep = { [Step in keyof Steps]: Steps[Step] extends undefined ? never : Step }[keyof Steps];

export const isPushed = (happened: ToldStep['happened']): happened is PushedStep => matchSteps[happened] !== undefined;

export const getsStep = (happened: PushedStep, receiver: Receiver, news: MatchNews): boolean =>
  receiver.level !== 'muted' && (matchSteps[happened] as Rule)(receiver, news);

/** Whether the match has moved on since the step. A result also ends all requests for another date. */
export const isOutdated = (happened: PushedStep, status: MatchStatus): boolean =>
  happened.startsWith('schedule_') ? !isOpenToResult({ status }) : status === 'final' && happened !== 'result_final';

/** Whether a person gets a push for a message. The players of a match get all messages of its chat by default. */
export const getsMessage = (receiver: Receiver): boolean => {
  const level = receiver.level ?? (plays(receiver) ? 'all' : 'mentions');
  return level === 'all' || (level === 'mentions' && receiver.isMentioned === true);
};

/** Whether a person gets a push for an inbox item about a friendly match. New matches are for all readers. */
export const getsFriendlyMatch = (kind: FriendlyMatchNotificationKind, level: PushLevel): boolean =>
  level !== 'muted' && (kind !== 'open_match_created' || level !== 'mentions');
