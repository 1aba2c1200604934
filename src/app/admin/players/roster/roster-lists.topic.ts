import { computed, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { failureOf, isKnown } from '../../../core/data/live-records';
import { personIdOf } from '../../../core/names/person-id.rules';
import { isFoundIn, searchKey } from '../../../core/names/text-keys';
import { mediaSignal } from '../../../core/tools/media-signal';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import {
  matchesPlayerDirectoryFilter,
  playerDirectoryFilters,
  type PlayerDirectoryFilter,
  type PlayerDirectoryItem,
} from '../people/directory.rules';
import type { WaitingWanted } from '../../shared/admin-dashboard-context';
import type { DirectoryTopic } from '../people/directory.topic';
import type { PlayersHost } from '../players-host';
import {
  divisionRosterCard,
  divisionRosterFilters,
  matchesDivisionRosterFilter,
  playerSearchBlob,
  type DivisionRosterCard,
  type DivisionRosterFilter,
} from './roster-cards.rules';
import { rosterTexts } from './roster.texts';

export type RosterListsTopic = ReturnType<typeof rosterListsTopic>;

/** The player directory and the divisions of the active season, with a common search. */
export function rosterListsTopic(
  { selectedLeague, activeSeason, language }: PlayersHost,
  directory: DirectoryTopic,
  wanted: Signal<WaitingWanted | undefined> = signal(undefined),
  /** Whether the next step is a button above the divisions. They are shown first then. */
  isNextStepThere: () => boolean = () => false,
) {
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);
  const matchPeople = inject(MatchPeopleService);
  const texts = computed(() => rosterTexts[language()]);

  const playerSearch = signal('');
  const playerFilter = signal<PlayerDirectoryFilter>('all');
  const divisionFilter = signal<DivisionRosterFilter>('all');
  const mobileView = linkedSignal<WaitingWanted | undefined, 'players' | 'divisions'>({
    source: wanted,
    computation: (now, previous) =>
      now?.rosters ? 'divisions' : (previous?.value ?? (untracked(isNextStepThere) ? 'divisions' : 'players')),
  });
  /** Stay in the list until it shows something else. Otherwise, a second tap could hit the next player. */
  const justPlaced = linkedSignal({
    source: () => [selectedLeague()?.id, playerFilter(), playerSearch(), mobileView()].join('\n'),
    computation: (): ReadonlySet<string> => new Set(),
  });
  // With the first place, people without a card get one. Until then, their account identifies them.
  const isJustPlaced = ({ identityKey, accountUserId }: PlayerDirectoryItem): boolean =>
    justPlaced().has(identityKey) || justPlaced().has(accountUserId);
  // The same breakpoint as in `admin-players-section.component.css`.
  const isNarrow = mediaSignal('(width <= 1100px)');
  const expandedDivisions = signal<ReadonlySet<string>>(new Set());
  const wantedKey = computed(() => searchKey(playerSearch()));

  // Cached separately, because the search changes more often than the players.
  const searchable = computed(() =>
    directory.items().map((item) => ({
      item,
      blob: playerSearchBlob(item),
      hasRisks: directory.getPlayerDuplicateRisks(item).length > 0,
    })),
  );
  const playerCounts = computed(() =>
    playerDirectoryFilters.map(
      (filter) =>
        searchable().filter(({ item, hasRisks }) => matchesPlayerDirectoryFilter(item, filter, hasRisks)).length,
    ),
  );

  const getPlayerDirectoryFilterCount = (filter: PlayerDirectoryFilter): number =>
    playerCounts()[playerDirectoryFilters.indexOf(filter)] ?? 0;

  const addresses = computed(() => new Map(directory.items().map(({ clubPlayerId, email }) => [clubPlayerId, email])));
  /** The email address of a player. A "Sub" has no card, and must not get the address of others without a card. */
  const emailOfMember = ({ clubPlayerId, email }: DivisionMember) =>
    (clubPlayerId ? addresses().get(clubPlayerId) : undefined) ?? email;
  const divisionRosterCards = computed((): DivisionRosterCard[] => {
    const season = activeSeason();
    if (!season) return [];
    return divisions.getDivisionsForSeason(season.id).map((division) => {
      const isLoaded = isKnown(memberships.answerForDivision(division.id));
      const members = memberships
        .getMembersForDivision(division.id)
        .map((member) => ({ ...member, email: emailOfMember(member) }));
      return divisionRosterCard(division, members, isLoaded);
    });
  });

  /** True until the divisions are loaded, also after a failure. */
  const areDivisionsUnknown = computed(
    () => !leagueData.hasLeagueLoaded(selectedLeague()?.id ?? '') && divisionRosterCards().length === 0,
  );

  const whyNotLoaded = (divisionId: string) => failureOf(memberships.answerForDivision(divisionId));

  /** The error to show in place of the divisions, if none of them could be loaded. */
  const failure = computed(() => {
    if (areDivisionsUnknown()) return leagueData.getLeagueError(selectedLeague()?.id ?? '');
    const reasons = divisionRosterCards().map(({ id }) => whyNotLoaded(id));
    return reasons.includes(undefined) ? undefined : reasons[0];
  });

  const hasFailed = computed(() => {
    const leagueId = selectedLeague()?.id;
    const hasFailed = leagueId !== undefined && leagueData.getLeagueError(leagueId) !== undefined;
    return hasFailed || divisionRosterCards().some(({ id }) => whyNotLoaded(id) !== undefined);
  });

  /** While true, the free slots of the divisions are unknown. */
  const arePlayersMissing = computed(() => divisionRosterCards().some(({ isLoaded }) => !isLoaded));

  /** Returns the division with its players. Loads the players first if they are missing. */
  async function loadedCard(divisionId: string): Promise<DivisionRosterCard | undefined> {
    const find = () => divisionRosterCards().find(({ id }) => id === divisionId);
    if (find()?.isLoaded === false) await memberships.refreshDivisionMembers(divisionId);
    return find();
  }

  return {
    playerSearch: playerSearch.asReadonly(),
    isPlayerSearchActive: computed(() => wantedKey() !== ''),
    searchPlayers: (text: string): void => playerSearch.set(text),
    clearPlayerSearch: (): void => playerSearch.set(''),

    mobileView: mobileView.asReadonly(),
    /** Whether the list is visible. A hidden list isn't rendered, because each letter of a search would update it. */
    isInSight: (view: 'players' | 'divisions'): boolean => !isNarrow() || mobileView() === view,
    selectRosterMobileView: (view: 'players' | 'divisions'): void => mobileView.set(view),

    playerFilter: playerFilter.asReadonly(),
    selectPlayerDirectoryFilter: (filter: PlayerDirectoryFilter): void => playerFilter.set(filter),
    getPlayerDirectoryFilterCount,
    showWaitingPlayers(): void {
      playerSearch.set('');
      playerFilter.set('no_division');
      mobileView.set('players');
    },
    isJustPlaced,
    keepInList: ({ identityKey }: PlayerDirectoryItem): void =>
      justPlaced.update((placed) => new Set(placed).add(identityKey)),
    /** The players whom a search finds, if all of them are disabled. Only the filter "disabled" lists them. */
    onlyDisabledFound: computed(() => {
      const key = wantedKey();
      const found = key ? searchable().filter(({ blob }) => isFoundIn(blob, key)) : [];
      const areDisabled = found.every(({ item }) => matchesPlayerDirectoryFilter(item, 'disabled', false));
      return areDisabled ? found.map(({ item }) => item) : [];
    }),
    filteredPlayerDirectoryItems: computed(() => {
      const [key, filter] = [wantedKey(), playerFilter()];
      return searchable()
        .filter(
          ({ item, blob, hasRisks }) =>
            isJustPlaced(item) || (isFoundIn(blob, key) && matchesPlayerDirectoryFilter(item, filter, hasRisks)),
        )
        .map(({ item }) => item);
    }),

    divisionRosterCards,
    /** The name of the player in the matches of the division. */
    calledInDivision: (place: DivisionMember): string =>
      matchPeople.callerIn(place.divisionId)(personIdOf(place), place.displayName),
    areDivisionsUnknown,
    arePlayersArriving: computed(() => !hasFailed() && arePlayersMissing()),
    failure,
    whyNotLoaded,
    loadedCard,
    /** True if some data of the divisions could not be loaded. It may be missing or stale. */
    hasFailed,
    loadDivisions: async (): Promise<void> => {
      const leagueId = selectedLeague()?.id;
      if (leagueId) await leagueData.ensureActiveSeasonOverviewFresh(leagueId, { force: true }).catch(() => undefined);
    },
    divisionFilter: divisionFilter.asReadonly(),
    selectDivisionRosterFilter: (filter: DivisionRosterFilter): void => divisionFilter.set(filter),
    divisionFilters: computed(() =>
      divisionRosterFilters.map((filter) => ({
        filter,
        count:
          filter !== 'all' && arePlayersMissing()
            ? undefined
            : divisionRosterCards().filter((card) => matchesDivisionRosterFilter(card, filter)).length,
      })),
    ),
    filteredDivisionRosterCards: computed(() => {
      const [key, filter] = [wantedKey(), divisionFilter()];
      if (failure()) return [];
      return divisionRosterCards()
        .filter((card) => matchesDivisionRosterFilter(card, filter))
        .map((card) => ({
          card,
          found: key ? card.members.filter((member) => isFoundIn(playerSearchBlob(member), key)) : undefined,
        }))
        .filter(({ found }) => found === undefined || found.length > 0);
    }),

    isDivisionRosterExpanded: (divisionId: string): boolean => expandedDivisions().has(divisionId),
    toggleDivisionRosterExpanded: (divisionId: string): void =>
      expandedDivisions.update((expanded) => {
        const others = new Set([...expanded].filter((id) => id !== divisionId));
        return others.size < expanded.size ? others : others.add(divisionId);
      }),

    getDivisionCapacityStatusLabel: (card: DivisionRosterCard): string => {
      if (card.isOverCapacity) return texts().overCapacity(card.overCapacity);
      return card.isFull ? texts().full : texts().freeSlots(card.freeSlots);
    },
  };
}
