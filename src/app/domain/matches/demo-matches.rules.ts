import type { DivisionMember } from '../../core/data/competition/division-member.record';
import type { Round } from '../../core/data/competition/round.record';
import type { Match, MatchSchedulingMeta, MatchSetScore } from '../../core/data/matches/match.record';
import { findSharedTime, isPlayerAvailableForRange, type FreeHours, type TimeRange } from './availability.rules';
import { addDays, addMinutesToTime, isCalendarDate, weekdayOf } from '../../core/tools/calendar.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import type { DivisionMatchSettings } from './match-settings.rules';
import { playerIdsOf, teamOf } from './match-players.rules';
import { canUsePartnerRotation, rotateMembers, rotatePartners } from './partner-rotation.rules';

interface DemoCalendar {
  readonly rounds: readonly Round[];
  readonly members: readonly DivisionMember[];
  readonly settings: DivisionMatchSettings;
  /** Matches of other divisions: their players are busy on those days. */
  readonly otherMatches: readonly Match[];
  readonly hoursOf: (member: DivisionMember, weekday: number) => FreeHours;
}

const lastPlayedRound = 3;
const daysToShift = 14;
const tuesday = 2;

/** Generates the matches of a demo division, with four players per court and results for the first rounds. */
export function buildMockMatches({ rounds, members, settings, otherMatches, hoursOf }: DemoCalendar): Match[] {
  const players = members.slice(0, members.length - (members.length % 4));
  const courts = settings.courtNames.length > 0 ? settings.courtNames : ['Court 1'];
  const minutes = settings.matchDurationMinutes;
  const rotating = settings.avoidRepeatedPartners && canUsePartnerRotation(players.length, rounds.length);
  const taken = new Set<string>();
  const take = (match: Match) => playerIdsOf(match).forEach((id) => taken.add(`${match.scheduledDate} ${id}`));
  otherMatches.forEach(take);
  const isFree = (group: readonly DivisionMember[], date: string): boolean =>
    !group.some((member) => taken.has(`${date} ${personIdOf(member)}`));
  const hoursOn = (group: readonly DivisionMember[], date: string) =>
    group.map((member) => hoursOf(member, weekdayOf(date) ?? tuesday));

  const matches: Match[] = [];
  for (const [index, round] of rounds.entries()) {
    const roundDate = round.scheduledDate;
    const order = rotating ? rotatePartners(players, index) : rotateMembers(players, index);
    const canShare =
      settings.usePlayerAvailability &&
      settings.keepDivisionSameSlot &&
      players.length / 4 <= courts.length &&
      isFree(players, roundDate);
    const sharedTime = canShare
      ? findSharedTime(hoursOn(players, roundDate), settings.defaultStartTime, minutes)
      : undefined;

    for (let place = 0; place * 4 < order.length; place++) {
      const group = order.slice(place * 4, place * 4 + 4);
      const date = firstFreeDate(roundDate, (day) => isFree(group, day));
      const waveStart = addMinutesToTime(settings.defaultStartTime, Math.floor(place / courts.length) * minutes);
      const wave = { startTime: waveStart, endTime: addMinutesToTime(waveStart, minutes) };
      const chosen =
        sharedTime && date === roundDate
          ? { time: sharedTime, meta: sharedMeta }
          : settings.usePlayerAvailability
            ? timeForGroup(group, hoursOn(group, date), wave, minutes)
            : { time: wave, meta: defaultMeta };
      const [a1 = noPlayer, a2 = noPlayer, b1 = noPlayer, b2 = noPlayer] = group;
      const match: Match = {
        id: `${round.id}-match-${place + 1}`,
        seasonId: round.seasonId,
        divisionId: round.divisionId,
        roundId: round.id,
        courtName: courts[place % courts.length]!,
        scheduledDate: date,
        scheduledStartTime: chosen.time.startTime,
        scheduledEndTime: chosen.time.endTime,
        schedulingMeta: date === roundDate ? chosen.meta : { ...chosen.meta, note: `${chosen.meta.note} ${shiftNote}` },
        teamA: teamOf(a1, a2),
        teamB: teamOf(b1, b2),
        score: getMockScore(round.number, place + 1, settings.setsPerMatch, settings.tieBreakEnabled),
        status: round.number >= 1 && round.number <= lastPlayedRound ? 'final' : 'scheduled',
      };
      take(match);
      matches.push(match);
    }
  }
  return matches;
}

const noPlayer = { displayName: '' };

function firstFreeDate(date: string, isFree: (date: string) => boolean): string {
  if (!isCalendarDate(date)) return date;
  for (let shift = 0; shift <= daysToShift; shift++) {
    const day = addDays(date, shift);
    if (isFree(day)) return day;
  }
  return date;
}

const shiftNote = 'Shifted from the round date to avoid a same-day player conflict.';

const schedulingMeta = (mode: MatchSchedulingMeta['mode'], note: string, unavailable: string[] = []) => ({
  mode,
  note,
  availabilityConflict: unavailable.length > 0,
  unavailablePlayerNames: unavailable,
});
const sharedMeta = schedulingMeta('division_shared', 'Shared slot across the division.');
const defaultMeta = schedulingMeta('fallback_default', 'Used default scheduling settings.');

function timeForGroup(group: readonly DivisionMember[], hours: readonly FreeHours[], wave: TimeRange, minutes: number) {
  const matched = findSharedTime(hours, wave.startTime, minutes);
  const time = matched ?? wave;
  const unavailable = group
    .filter((_, place) => !isPlayerAvailableForRange(hours[place], time))
    .map(({ displayName }) => displayName);
  const meta = matched
    ? schedulingMeta('availability_matched', 'Matched the players availability.', unavailable)
    : schedulingMeta('fallback_default', 'Used fallback default slot.', unavailable);
  return { time, meta };
}

const winsOfTeamA = { withTieBreak: ['6-3', '7-6', '6-4', '7-5', '6-2'], without: ['6-3', '6-4', '7-5', '6-2', '6-1'] };

export function getMockScore(
  roundNumber: number,
  matchNumber: number,
  setsPerMatch: number,
  tieBreakEnabled: boolean,
): MatchSetScore[] | undefined {
  if (roundNumber > lastPlayedRound) return undefined;
  const most = Math.max(1, Math.round(setsPerMatch));
  const toWin = Math.ceil(most / 2);
  const results = tieBreakEnabled ? winsOfTeamA.withTieBreak : winsOfTeamA.without;
  const wins = { teamA: 0, teamB: 0 };
  const score: MatchSetScore[] = [];
  while (score.length < most && Math.max(wins.teamA, wins.teamB) < toWin) {
    const [higher = 0, lower = 0] = results[score.length % results.length]!.split('-').map(Number);
    const winner = score.length % 2 === (matchNumber + 1) % 2 ? 'teamA' : 'teamB';
    wins[winner]++;
    score.push(winner === 'teamA' ? { teamA: higher, teamB: lower } : { teamA: lower, teamB: higher });
  }
  return score;
}
