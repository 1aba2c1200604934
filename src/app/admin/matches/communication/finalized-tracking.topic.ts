/*
 * Keeps the filters and the opened match of the finished-matches view, and derives its card list
 * and filter options from them. The season's matches are narrowed to those with status final and
 * sorted, then filtered by division and range, and last by round. Round options come from the
 * second of these steps, so they depend on the chosen division and range. The signals leave here
 * read-only, because a change of division or range must also reset the round.
 */
import { computed, inject, signal } from '@angular/core';

import { liveAnswer, readOnce } from '../../../core/data/live-records';
import { clock } from '../../../core/tools/clock';
import { ChatService } from '../../../domain/chat/chat.service';
import type { MatchReviewItem } from '../lists/match-items';
import { buildReviewMatches } from '../lists/match-lists.rules';
import { filterOptions } from '../queue/validation-queue.rules';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import {
  isInRange,
  nextRange,
  roundKeyOf,
  sortFinalizedMatches,
  type FinalizedTrackingRange,
} from './finalized-tracking.rules';

export type FinalizedTrackingTopic = ReturnType<typeof finalizedTrackingTopic>;

/** Finished matches with their filters and details. */
export function finalizedTrackingTopic({ listedMatches, language, selectedLeague }: MatchesSeasonTopic) {
  const chat = inject(ChatService);
  const finalizedTrackingRangeFilter = signal<FinalizedTrackingRange>('all');
  // The string 'all' means no filter, for the range and the round as well.
  const finalizedTrackingDivisionId = signal('all');
  const finalizedTrackingRoundId = signal('all');
  const selectedFinalizedMatchTrackingDetail = signal<MatchReviewItem | undefined>(undefined);

  const finalizedMatchTrackingAllMatches = computed(() =>
    sortFinalizedMatches(buildReviewMatches(listedMatches(), ['final'], language())),
  );
  const inDivisionAndRange = computed(() => {
    // Taking the time once before filtering means that each match is checked against the same
    // moment.
    const [divisionId, range, now] = [finalizedTrackingDivisionId(), finalizedTrackingRangeFilter(), clock.now()];
    return finalizedMatchTrackingAllMatches().filter(
      (item) => (divisionId === 'all' || item.divisionId === divisionId) && isInRange(item, range, now),
    );
  });

  function selectFinalizedTrackingRange(range: FinalizedTrackingRange): void {
    finalizedTrackingRangeFilter.set(range);
    // The round options follow from the range, so a round chosen earlier may no longer be among
    // them. Keeping it could leave an empty list with no matching option to show why.
    finalizedTrackingRoundId.set('all');
  }

  function selectFinalizedTrackingDivision(divisionId: string): void {
    // An empty id counts as no division filter.
    finalizedTrackingDivisionId.set(divisionId || 'all');
    finalizedTrackingRoundId.set('all');
  }

  function clearFinalizedTrackingFilters(): void {
    // Both calls also reset the round, so it needs no step of its own here.
    selectFinalizedTrackingRange('all');
    selectFinalizedTrackingDivision('all');
  }

  const closeFinalizedMatchTrackingDetails = () => selectedFinalizedMatchTrackingDetail.set(undefined);
  const getFinalizedMatchChatChannelId = ({ matchId }: MatchReviewItem): string => {
    const league = selectedLeague();
    return league ? chat.getMatchChannelId(league.id, matchId) : '';
  };
  const hasFinalizedMatchChatChannel = (item: MatchReviewItem): boolean =>
    chat.getChannelById(getFinalizedMatchChatChannelId(item)) !== undefined;
  /** Channels of finished matches are archived, so they are loaded on demand. */
  const hasChat = liveAnswer<boolean>(() => {
    // With no match opened the answer stays undefined and no channel is requested.
    const item = selectedFinalizedMatchTrackingDetail();
    if (!item) return undefined;
    return readOnce(async () => {
      // The channel has to be loaded before the lookup in the next step, which asks the chat
      // service for a channel it can already find.
      await chat.ensureChannel(getFinalizedMatchChatChannelId(item));
      return hasFinalizedMatchChatChannel(item);
    });
  });

  return {
    finalizedTrackingRangeFilter: finalizedTrackingRangeFilter.asReadonly(),
    finalizedTrackingDivisionId: finalizedTrackingDivisionId.asReadonly(),
    finalizedTrackingRoundId: finalizedTrackingRoundId.asReadonly(),
    selectedFinalizedMatchTrackingDetail: selectedFinalizedMatchTrackingDetail.asReadonly(),

    finalizedMatchTrackingTotalCount: computed(() => finalizedMatchTrackingAllMatches().length),
    finalizedMatchTrackingCardMatches: computed(() => {
      const round = finalizedTrackingRoundId();
      // Compares with roundKeyOf, as the ids of the round options are made by the same function. A
      // plain roundId might not match them.
      return inDivisionAndRange().filter((item) => round === 'all' || roundKeyOf(item) === round);
    }),
    finalizedTrackingDivisionOptions: computed(() =>
      filterOptions(finalizedMatchTrackingAllMatches(), ({ divisionId, divisionName }) => ({
        id: divisionId,
        name: divisionName || divisionId,
      })),
    ),
    finalizedTrackingRoundOptions: computed(() =>
      filterOptions(inDivisionAndRange(), (item) => ({ id: roundKeyOf(item), name: item.roundName || item.roundId })),
    ),
    finalizedTrackingFiltersActive: computed(() =>
      [finalizedTrackingRangeFilter(), finalizedTrackingDivisionId(), finalizedTrackingRoundId()].some(
        (chosen) => chosen !== 'all',
      ),
    ),

    selectFinalizedTrackingRange,
    // Goes through the select function, so that stepping to the next range resets the round too.
    cycleMobileFinalizedTrackingRange: () => selectFinalizedTrackingRange(nextRange(finalizedTrackingRangeFilter())),
    selectFinalizedTrackingDivision,
    selectFinalizedTrackingRound: (roundId: string) => finalizedTrackingRoundId.set(roundId || 'all'),
    clearFinalizedTrackingFilters,
    // Stores the item as it was when opened. A later change to the list builds new items and does
    // not update this one.
    openFinalizedMatchTrackingDetails: (item: MatchReviewItem) => selectedFinalizedMatchTrackingDetail.set(item),
    closeFinalizedMatchTrackingDetails,
    getFinalizedMatchChatChannelId,
    hasFinalizedMatchChatChannel,
    hasChat,

    // Unlike clearing the filters, this also closes the opened match.
    resetFinalizedTracking(): void {
      clearFinalizedTrackingFilters();
      closeFinalizedMatchTrackingDetails();
    },
  };
}
