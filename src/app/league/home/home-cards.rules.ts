import {
  translateCourtLabel,
  translateDivisionLabel,
  translateRoundLabel,
} from '../../core/language/competition-label.rules';
import type { Division } from '../../core/data/competition/division.record';
import type { Round } from '../../core/data/competition/round.record';
import { writtenStartOf, type FriendlyMatch } from '../../core/data/matches/friendly-match.record';
import type { Match } from '../../core/data/matches/match.record';
import { initialsOf } from '../../core/names/initials';
import { dictionaryOrder, timeOf } from '../../core/language/text-order';
import { translateWeekdayLabel } from '../../core/language/weekday-label.rules';
import { isPendingMatchReschedule } from '../../domain/matches/match-list.rules';
import { winnerOf, type TeamSide } from '../../domain/matches/match-score.rules';
import { matchStart } from '../../domain/matches/match-time.rules';
import { momentLabel, setsLabelOf, slotInNearDays, slotLabelOf } from '../../domain/matches/match-words.rules';
import type { TrainingSession } from '../../domain/training/training-sessions.rules';
import type { HomePageTexts, HomeWords } from './home-cards.texts';

export interface HomePlayerPreview {
  readonly name: string;
  readonly initials: string;
  readonly userId?: string;
  readonly avatarUrl?: string;
}

/** A league match, friendly match or lesson, as the cards show it. */
export interface HomeMatchCardItem {
  readonly id: string;
  readonly divisionId: string;
  readonly matchId: string;
  readonly roundName: string;
  readonly roundNumber: number;
  readonly divisionName: string;
  readonly courtName: string;
  readonly entryCode: string;
  readonly statusLabel: string;
  readonly rescheduleRequested: boolean;
  readonly slotPrimary: string;
  readonly playersLabel: string;
  readonly teamAPlayers: readonly HomePlayerPreview[];
  readonly teamBPlayers: readonly HomePlayerPreview[];
  readonly scoreLabel: string;
  readonly winner?: TeamSide;
  readonly startsAtSortValue: number;
  readonly friendlyMatchId?: string;
  /** The channel of the announcement, if there is one. */
  readonly friendlySourceChannelId?: string;
  readonly friendlyParticipants?: readonly HomePlayerPreview[];
  readonly trainingGroupId?: string;
  readonly trainingCoachName?: string;
}

export type HomeCardKind = 'league' | 'friendly' | 'training';

export const cardKindOf = ({ trainingGroupId, friendlyMatchId }: HomeMatchCardItem): HomeCardKind =>
  trainingGroupId ? 'training' : friendlyMatchId ? 'friendly' : 'league';

type PlayerFace = Pick<HomePlayerPreview, 'userId' | 'avatarUrl'>;

export const playerPreview = (name: string, { userId, avatarUrl }: PlayerFace = {}): HomePlayerPreview => ({
  name,
  initials: initialsOf(name, 'P'),
  ...(userId && { userId }),
  ...(avatarUrl?.trim() && { avatarUrl: avatarUrl.trim() }),
});

const noScore = '—';

/** The sort value of matches without a date, which puts them last. */
const someDay = Number.MAX_SAFE_INTEGER;

export const startValueOf = (match: Match): number => matchStart(match)?.getTime() ?? someDay;

function matchStatusLabel(match: Match, { shared }: HomeWords): string {
  if (isPendingMatchReschedule(match)) return shared.statusRescheduleRequested;
  return {
    scheduled: shared.statusScheduled,
    submitted: shared.statusSubmitted,
    confirmed: shared.statusConfirmed,
    conflict: shared.statusConflict,
    final: shared.statusFinal,
  }[match.status];
}

export const buildMatchSlotPrimary = (match: Match, { language, shared }: HomeWords): string =>
  slotLabelOf(match, language, { date: shared.dateFallback, time: shared.timeFallback });

type Slot = Pick<HomeMatchCardItem, 'slotPrimary'>;

/** Shows near days by name: "Hoje · 19:00". */
export const shownSlot = ({ slotPrimary }: Slot, { language, today }: HomeWords): string =>
  today ? slotInNearDays(slotPrimary, language, today) : slotPrimary;

/** What a card shows besides the match itself. */
export interface MatchSurroundings {
  readonly round?: Round;
  readonly division?: Division;
  /** The name to show if `division` isn't loaded. */
  readonly currentDivisionName: string;
  /** The four players: team A, then team B. */
  readonly players: readonly (PlayerFace & { readonly name: string })[];
}

export function toHomeMatchCardItem(match: Match, around: MatchSurroundings, words: HomeWords): HomeMatchCardItem {
  const { round, division, currentDivisionName, players } = around;
  const [a1, a2, b1, b2] = players.map(({ name }) => name);
  const previews = (team: typeof players) =>
    team.filter(({ name }) => name.trim()).map((player) => playerPreview(player.name, player));
  return {
    id: match.id,
    divisionId: match.divisionId,
    matchId: match.id,
    roundName: translateRoundLabel(round?.name ?? match.roundId, words.language),
    roundNumber: round?.number ?? 999,
    divisionName: translateDivisionLabel(division?.name ?? currentDivisionName, words.language),
    courtName: translateCourtLabel(match.courtName, words.language) || words.shared.courtFallback,
    entryCode: match.entryCode?.trim() ?? '',
    statusLabel: matchStatusLabel(match, words),
    rescheduleRequested: isPendingMatchReschedule(match),
    slotPrimary: buildMatchSlotPrimary(match, words),
    playersLabel: `${a1} / ${a2} vs ${b1} / ${b2}`,
    teamAPlayers: previews(players.slice(0, 2)),
    teamBPlayers: previews(players.slice(2)),
    scoreLabel: setsLabelOf(match.score) || noScore,
    winner: winnerOf(match.score),
    startsAtSortValue: startValueOf(match),
  };
}

export const friendlyTypeLabel = ({ type }: Pick<FriendlyMatch, 'type'>, texts: HomePageTexts): string =>
  type === 'event' ? texts.eventType : texts.friendlyType;

export const dayAndTime = { day: '2-digit', month: '2-digit', hour: '2-digit', minute: '2-digit' } as const;

export function toHomeFriendlyMatchCardItem(match: FriendlyMatch, { language, page }: HomeWords): HomeMatchCardItem {
  const typeLabel = friendlyTypeLabel(match, page);
  const players = match.participants.map((person) => playerPreview(person.displayName, person));
  const half = Math.ceil(players.length / 2);
  return {
    id: `friendly-${match.id}`,
    divisionId: '',
    matchId: match.id,
    roundName: typeLabel,
    roundNumber: 0,
    divisionName: typeLabel,
    courtName: match.level.toUpperCase(),
    entryCode: '',
    statusLabel: typeLabel,
    rescheduleRequested: false,
    slotPrimary: momentLabel(new Date(writtenStartOf(match)), language),
    playersLabel: players.map(({ name }) => name).join(', '),
    teamAPlayers: players.slice(0, half),
    teamBPlayers: players.slice(half),
    scoreLabel: noScore,
    startsAtSortValue: timeOf(match.startsAt),
    friendlyMatchId: match.id,
    friendlySourceChannelId: match.publications[0]?.channelId,
    friendlyParticipants: players,
  };
}

/** Whether a class is named by its time, such as "Segunda-feira · 18:00". The card already shows the time. */
const isNamedForItsHour = (groupName: string): boolean => /·\s*\d{1,2}:\d{2}$/.test(groupName.trim());

export function toHomeTrainingCardItem(
  session: TrainingSession,
  coachPhoto: string | undefined,
  { language, page }: HomeWords,
): HomeMatchCardItem {
  return {
    id: `training-${session.id}`,
    divisionId: '',
    matchId: session.groupId,
    roundName: page.trainingKind,
    roundNumber: 0,
    divisionName: isNamedForItsHour(session.groupName) ? '' : translateWeekdayLabel(session.groupName, language),
    courtName: translateCourtLabel(session.courtName, language),
    entryCode: '',
    statusLabel: page.trainingKind,
    rescheduleRequested: false,
    slotPrimary: momentLabel(new Date(session.startsAt), language),
    playersLabel: session.coachName,
    teamAPlayers: [playerPreview(session.coachName, { avatarUrl: coachPhoto })],
    teamBPlayers: [],
    scoreLabel: noScore,
    startsAtSortValue: timeOf(session.startsAt),
    trainingGroupId: session.groupId,
    trainingCoachName: session.coachName,
  };
}

/**
 * Sorts cards by time in the given direction. Cards with the same time are sorted by round and players, always
 * ascending.
 */
export const sortHomeMatches = (
  cards: readonly HomeMatchCardItem[],
  direction: 'ascending' | 'descending',
): HomeMatchCardItem[] =>
  [...cards].sort(
    (a, b) =>
      (a.startsAtSortValue - b.startsAtSortValue) * (direction === 'ascending' ? 1 : -1) ||
      a.roundNumber - b.roundNumber ||
      dictionaryOrder(a.playersLabel, b.playersLabel),
  );

/** The next three cards of all lists. If two cards have the same time, the card of the earlier list comes first. */
export const upcomingPreview = (...lists: readonly (readonly HomeMatchCardItem[])[]): HomeMatchCardItem[] =>
  lists
    .flat()
    .sort((a, b) => a.startsAtSortValue - b.startsAtSortValue)
    .slice(0, 3);

export const matchPagePath = ({ divisionId, matchId }: { divisionId: string; matchId: string }): string[] => [
  '/app/league/division',
  divisionId,
  'match',
  matchId,
];

/** Allows a line break in "26/12 · 19:00 - 20:30" only between the day and the times. */
export const keptTogether = (slot: string): string =>
  slot.replaceAll(' - ', '\u00a0-\u2060\u00a0').replaceAll(' · ', '\u00a0· ');
