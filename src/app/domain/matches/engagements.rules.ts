import type { Match } from '../../core/data/matches/match.record';
import { peopleOnCourt } from '../../core/names/match-player-name.rules';
import { foldText } from '../../core/names/text-keys';
import { getCurrentMatchDurationMinutes } from './match-changes.rules';
import { minutesOfMatch } from './match-time.rules';

/** A time in which a court and its players are busy. */
export interface Engagement {
  readonly date: string;
  /** See `minutesOfMatch`. */
  readonly start: number;
  readonly end: number;
  readonly court: string;
  readonly people: readonly string[];
}

export interface MatchEngagement extends Engagement {
  readonly match: Match;
}

/** When the courts and players of matches are busy. `usualMinutes` is the length of matches without an end. */
export const engagementsOf = (matches: readonly Match[], usualMinutes = 90): MatchEngagement[] =>
  matches.map((match) => {
    const { scheduledDate = '', scheduledStartTime = '', courtName = '' } = match;
    const start = minutesOfMatch(scheduledStartTime);
    return {
      match,
      date: scheduledDate,
      start,
      end: start + getCurrentMatchDurationMinutes(match, usualMinutes),
      court: foldText(courtName),
      people: peopleOnCourt(match).flatMap(({ id }) => id || []),
    };
  });

export const isAtOnce = (a: Pick<Engagement, 'start' | 'end'>, b: Pick<Engagement, 'start' | 'end'>): boolean =>
  a.start < b.end && b.start < a.end;

/** The other matches that overlap with a match. */
export function playedAtOnce(
  match: Match,
  others: readonly MatchEngagement[],
  usualMinutes?: number,
): readonly MatchEngagement[] {
  const [own] = match.scheduledStartTime ? engagementsOf([match], usualMinutes) : [];
  return others.filter(
    (other) => own !== undefined && other.date === own.date && isAtOnce(other, own) && !!other.match.scheduledStartTime,
  );
}

/** The overlapping matches that need the same court or a player of this match. */
export function clashesOf(match: Match, others: readonly MatchEngagement[], usualMinutes?: number) {
  const atOnce = playedAtOnce(match, others, usualMinutes);
  const [own] = engagementsOf([match], usualMinutes);
  return {
    ofCourt: atOnce.filter(({ court }) => court && court === own?.court),
    ofPeople: atOnce.filter(({ people }) => people.some((id) => own?.people.includes(id))),
  };
}
