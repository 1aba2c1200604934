/*
 * Connects the slot rules to live data and to the schedule editor. loadAvailability fetches the
 * club's other matches and the players' hours; from these, the division and the schedule, one
 * computed search is built, which feeds both the suggested groups and the group for a player's
 * request. While a part of the search is missing, neither has anything to show. A chosen group is
 * written back through the schedule topic, and an effect does the same for a request on which the
 * players agree.
 */
import { computed, effect, inject, signal, untracked } from '@angular/core';

import { judgeFailure } from '../../../core/connection/failure.rules';
import { failureText } from '../../../core/connection/failure-text';
import { failureOf, known, LoadFailure, type Answer } from '../../../core/data/live-records';
import { personIdOf } from '../../../core/names/person-id.rules';
import { clock } from '../../../core/tools/clock';
import { playerIdsOf } from '../../../domain/matches/match-players.rules';
import type { ScheduleProposal } from '../../../domain/match-workflow/messages/message-parts.rules';
import { injectClubEngagements } from '../../../domain/matches/club-engagements';
import type { MatchEngagement } from '../../../domain/matches/engagements.rules';
import { MatchService } from '../../../domain/matches/match.service';
import { PlayerAvailabilityService } from '../../../domain/matches/player-availability.service';
import type { MatchSceneTopic } from '../match-scene.topic';
import type { MatchScheduleTopic } from './match-schedule.topic';
import {
  buildSuggestedScheduleOptions,
  groupSuggestedScheduleOptions,
  requestedScheduleGroup,
  type SlotSearch,
  type SuggestedScheduleGroup,
  type SuggestedScheduleOption,
} from './slot-suggestions.rules';

/** Ignores the error if the user may not read the data. Throws all other errors. */
function ignoreRefusal(failure: unknown): void {
  // A refused read then counts as finished, so the hours of one player cannot stop the whole load.
  // Any other error still does.
  if (judgeFailure(failure).kind !== 'rights') throw failure;
}

export type SlotSuggestionsTopic = ReturnType<typeof slotSuggestionsTopic>;

/** Suggests slots at which the four players and a court are free, and fills one into the editor. */
export function slotSuggestionsTopic(scene: MatchSceneTopic, schedule: MatchScheduleTopic) {
  // These calls and the effect below need an injection context, so the topic must be created in
  // one.
  const matches = inject(MatchService);
  const availability = inject(PlayerAvailabilityService);
  const readEngagements = injectClubEngagements();
  /** Other matches of the club. Until they are loaded, every player and court would seem to be free. */
  const taken = signal<Answer<readonly MatchEngagement[]>>(undefined);
  const loading = signal(false);

  /** The user ids of the match's players who have a place in the division. */
  const playerIds = computed(() => {
    // A player without a matching member is dropped, so no hours are asked for and that player
    // does not limit the slots.
    const shown = scene.match();
    return (shown ? playerIdsOf(shown) : [])
      .map((id) => scene.members().find((member) => personIdOf(member) === id))
      .flatMap((member) => (member ? [member.userId] : []));
  });

  const search = computed((): SlotSearch | undefined => {
    const [league, match, division] = [scene.selectedLeague(), scene.match(), scene.division()];
    const engagements = known(taken());
    if (!league || !match || !division || !engagements) return undefined;
    const { scheduling } = league.structureSettings;
    const { date, courtName } = schedule.schedule();
    // The first list with a day in it wins: the division, then the league, then Tuesday and
    // Thursday. If the division has [] and the league has [1], the result is [1].
    const preferences = [division.preferredDaysOfWeek, scheduling.preferredDaysOfWeek, [2, 4]];
    return {
      match,
      isUnwanted: schedule.request() !== undefined,
      otherMatches: matches.getMatchesForDivision(division.id).filter(({ id }) => id !== match.id),
      taken: engagements.filter((other) => other.match.id !== match.id),
      courts: schedule.availableCourts(),
      preferredDays: preferences.find((days) => days.length > 0) ?? [],
      startTime: scheduling.defaultStartTime || '19:00',
      minutes: scheduling.matchDurationMinutes || 90,
      from: date || match.scheduledDate || clock.today(),
      now: clock.now(),
      courtName,
      // Runs only when the rules ask for a weekday, once for each day they try.
      hoursOn: (weekday) =>
        playerIds().map((userId) => availability.getFreeHours(league.id, match.seasonId, userId, weekday)),
      texts: scene.uiText(),
    };
  });

  const requestedGroup = computed(() => {
    const [asked, request] = [search(), schedule.request()];
    return asked && request && requestedScheduleGroup(asked, request.proposal, request);
  });
  const groupedSuggestedScheduleOptions = computed((): readonly SuggestedScheduleGroup[] => {
    const asked = search();
    return groupSuggestedScheduleOptions(asked ? buildSuggestedScheduleOptions(asked) : []);
  });

  /** Fills a suggested slot into the editor. Keeps the chosen court if it is free. */
  function applySuggestedScheduleGroup({ courts }: SuggestedScheduleGroup): void {
    // The courts of a group differ only in name, so the time stays the same if the first court
    // replaces the chosen one.
    const chosen = courts.find(({ courtName }) => courtName === schedule.schedule().courtName) ?? courts[0];
    if (chosen) applySuggestedScheduleOption(chosen.option);
  }

  function applySuggestedScheduleOption({ date, startTime, endTime, courtName }: SuggestedScheduleOption): void {
    schedule.edit({ date, startTime, endTime, courtName });
  }

  function offerRequestedDate({ date, startTime, endTime = '' }: ScheduleProposal): void {
    // A request must not overwrite what the user has already changed.
    if (schedule.hasUnsavedScheduleChanges()) return;
    schedule.offer(() => {
      // The requested time is set first, so it is kept even if no group can be built. The group is
      // read after this edit and adds a court and, if the request has none, the end time.
      schedule.edit({ date, startTime, endTime });
      const group = requestedGroup();
      if (group) applySuggestedScheduleGroup(group);
    });
  }

  // Fill in the requested day once all players agree. Only once, and only when the free courts are known.
  let isOffered = false;
  // Closing the editor resets the flag, so the next opening can offer the request again. The flag
  // is set before the offer, so an offer that is skipped because of unsaved changes is not
  // repeated while the editor stays open. Without untracked, the signals read during the offer
  // would also restart this effect.
  effect(() => {
    const request = schedule.editMatchModalOpen() ? schedule.request() : undefined;
    if (!schedule.editMatchModalOpen()) isOffered = false;
    if (isOffered || loading() || !request?.isAgreed) return;
    isOffered = true;
    untracked(() => offerRequestedDate(request.proposal));
  });

  return {
    loading: loading.asReadonly(),
    whyUnknown: computed(() => failureOf(taken())),
    /** The slot that a player has requested, even if not all players agree. */
    requestedGroup,
    groupedSuggestedScheduleOptions,
    applySuggestedScheduleGroup,
    async loadAvailability(): Promise<void> {
      const [league, match] = [scene.selectedLeague(), scene.match()];
      if (!league || !match) return;
      loading.set(true);
      // The earlier of today and the day of the match, since ISO dates sort as text. With today
      // 2026-05-12 and a match on 2026-05-09, reading starts on the 9th.
      const day = [clock.today(), match.scheduledDate ?? ''].filter(Boolean).sort()[0]!;
      try {
        // Only the first result is used here. The refreshed hours are read later through the
        // availability service.
        const [found] = await Promise.all([
          readEngagements(league, { day, andLater: true }),
          ...playerIds().map((userId) =>
            availability.refreshAvailability(league.id, match.seasonId, userId).catch(ignoreRefusal),
          ),
        ]);
        taken.set(found);
      } catch (error) {
        // The failure takes the place of the answer, where whyUnknown finds it.
        taken.set(new LoadFailure(failureText(error)));
      } finally {
        // Comes after taken is set, so the effect that waits for loading to end sees the new
        // matches.
        loading.set(false);
      }
    },
  };
}
