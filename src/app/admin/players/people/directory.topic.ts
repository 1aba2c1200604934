import { computed, inject, signal } from '@angular/core';

import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { isKnown } from '../../../core/data/live-records';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import { naturalOrder } from '../../../core/language/text-order';
import {
  buildPlayerPoolId,
  divisionNumberOf,
  getLeagueIdFromDivisionId,
  isPlayerPoolDivisionId,
  parentsOf,
} from '../../../core/names/competition-id.rules';
import { personThere, type DescribedPerson } from '../../../core/names/people-meant.rules';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import type { PlayersHost } from '../players-host';
import { accountFinder } from './account-state.rules';
import {
  buildPlayerDetailItem,
  buildPlayerDirectory,
  vacantPlaceItem,
  noDivisionOrder,
  type CurrentSeasonPlayerItem,
  type PlayerDirectoryItem,
} from './directory.rules';
import { findDuplicateRisks } from './duplicate-risks.rules';
import { getPlayerMembershipPlacements, type Competition } from './memberships.rules';
import { peopleTexts } from './people.texts';
import { conflictFinder, identityFinder } from './person.rules';
import { persistReviewedPlayerRiskPairs, readStoredReviewedPlayerRiskPairs, reviewedPairsKey } from './reviewed-pairs';

export type DirectoryTopic = ReturnType<typeof directoryTopic>;

/** The player directory, with placements, accounts and possible duplicates. */
export function directoryTopic(
  { labels, selectedLeague, activeSeason, language, setMessage }: PlayersHost,
  club: ClubDataTopic,
) {
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);
  const { currentUser } = inject(CurrentUserService);
  const { selectedClub } = inject(ClubContextService);
  const texts = computed(() => peopleTexts[language()]);
  const noDivisionLabel = computed(() => labels().getPlayerNoDivisionLabel);

  const competition = computed((): Competition => {
    const leagues = new Map(club.clubLeagues().map(({ id, name }) => [id, name]));
    const running = new Map([...leagues.keys()].map((id) => [id, seasons.getActiveSeasonForLeague(id)?.id]));
    const found = new Map<string, ReturnType<Competition['divisionOf']>>();
    const describe = (id: string) => {
      const number = isPlayerPoolDivisionId(id) ? undefined : divisionNumberOf(id);
      if (number === undefined) return { name: noDivisionLabel(), order: noDivisionOrder };
      const division = divisions.getDivisionsForSeason(parentsOf(id)?.seasonId ?? '').find((one) => one.id === id);
      const name = division?.name ? translateDivisionLabel(division.name, language()) : texts().division(number);
      return { name, order: division?.order ?? number };
    };
    return {
      leagueNameOf: (leagueId) => leagues.get(leagueId) ?? 'Liga',
      activeSeasonOf: (leagueId) => running.get(leagueId),
      divisionOf: (divisionId) => {
        const division = found.get(divisionId) ?? describe(divisionId);
        found.set(divisionId, division);
        return division;
      },
    };
  });

  /** The divisions of the active season, followed by its player pool. */
  const currentDivisions = computed(() => {
    const season = activeSeason();
    if (!season) return [];
    const pool = { id: buildPlayerPoolId(season.id), name: noDivisionLabel(), order: noDivisionOrder };
    return [...divisions.getDivisionsForSeason(season.id), pool];
  });

  const currentItems = computed((): CurrentSeasonPlayerItem[] =>
    currentDivisions()
      .flatMap(({ id, name, order }) =>
        memberships
          .getMembersForDivision(id)
          .map((member) => ({ ...member, divisionId: id, divisionName: name, divisionOrder: order })),
      )
      .sort((a, b) => naturalOrder(a.displayName, b.displayName)),
  );

  /** All current places in the club. Prefers the data of `memberships`, which also contains changes that were just made. */
  const places = computed((): readonly DivisionMember[] => {
    const live = currentDivisions()
      .map(({ id }) => id)
      .filter((id) => isKnown(memberships.answerForDivision(id)));
    const isLive = new Set(live);
    return [
      ...club.places().filter(({ divisionId }) => !isLive.has(divisionId)),
      ...live.flatMap((id) => memberships.getMembersForDivision(id)),
    ];
  });

  const items = computed((): PlayerDirectoryItem[] =>
    buildPlayerDirectory({
      current: currentItems(),
      places: places(),
      cards: club.storedCards(),
      leagueMemberships: club.leagueMemberships(),
      profiles: club.profiles(),
      viewer: currentUser() ?? undefined,
      ownerUserId: selectedClub()?.ownerUserId,
      competition: competition(),
      noDivisionLabel: noDivisionLabel(),
    }),
  );
  const nameOf = computed(() => new Map(items().map(({ identityKey, called }) => [identityKey, called])));
  const identityOf = computed(() => identityFinder(club.storedCards()));
  const conflicts = computed(() => conflictFinder(items()));
  /** The person whom a form seems to describe. `except` is the identity of the person being edited. */
  function findPersonMeant(described: DescribedPerson, except?: string): PlayerDirectoryItem | undefined {
    const others = club.people().filter(({ id }) => id !== except);
    const person = personThere(described, others);
    return person && items().find(({ identityKey }) => identityKey === person.id);
  }
  const accounts = computed(() => accountFinder({ cards: club.cards(), invites: club.invites() }));

  const reviewedKey = computed(() => {
    const [league, season] = [selectedLeague(), activeSeason()];
    return league && season ? reviewedPairsKey(league.id, season.id) : undefined;
  });
  const reviews = signal(0);
  const reviewedPairs = computed(() => {
    reviews();
    return readStoredReviewedPlayerRiskPairs(reviewedKey());
  });
  const risks = computed(() => findDuplicateRisks(items(), (pair) => reviewedPairs().has(pair)));
  const getPlayerDuplicateRisks = ({ id }: Pick<PlayerDirectoryItem, 'id'>) => risks().get(id) ?? [];

  return {
    competition,
    /** The places in the active season of the selected league, including each "Sub". */
    currentItems,
    places,
    items,
    /** The name of a player in all lists of the section, by the id of the card. */
    calledOf: (id: string): string | undefined => nameOf().get(id),
    conflicts,
    findPersonMeant,
    accounts,
    getPlayerDuplicateRisks,
    /** The number of possible duplicates, such as "2 duplicados", or "" without any. */
    getPlayerReviewReasonInlineLabel: (item: PlayerDirectoryItem): string => {
      const count = getPlayerDuplicateRisks(item).length;
      return count > 0 ? texts().duplicates(count) : '';
    },
    getPlayerDirectoryPlacementTag: ({ memberships: places, leagueStatus }: PlayerDirectoryItem): string => {
      const placements = getPlayerMembershipPlacements(places, competition());
      const [only] = placements;
      if (!only) {
        return leagueStatus === 'inactive' ? texts().noLeagues : labels().getPlayerLeagueStatusLabel(leagueStatus);
      }
      return placements.length > 1 ? texts().leagues(placements.length) : `${only.leagueName} · ${only.divisionName}`;
    },
    /** The current places of a person. */
    placesOf: ({ identityKey }: PlayerDirectoryItem): DivisionMember[] =>
      places().filter((place) => !place.seasonPlaceholder && identityOf()(place) === identityKey),
    /** Finds the player at a place. Also works for a "Sub" (a placeholder) outside the directory. */
    itemOfPlace: (place: DivisionMember): PlayerDirectoryItem | undefined =>
      place.seasonPlaceholder
        ? vacantPlaceItem(place, competition().divisionOf(place.divisionId))
        : items().find(({ identityKey }) => identityKey === identityOf()(place)),
    /** The division of a place, with the name of the league if the club has several. */
    whereOf: ({ divisionId }: DivisionMember): string => {
      const { divisionOf, leagueNameOf } = competition();
      const name = translateDivisionLabel(divisionOf(divisionId).name, language());
      return club.clubLeagues().length > 1 ? `${name} (${leagueNameOf(getLeagueIdFromDivisionId(divisionId))})` : name;
    },
    detailOf: (item: PlayerDirectoryItem): PlayerDirectoryItem =>
      buildPlayerDetailItem(item, {
        current: currentItems(),
        competition: competition(),
        noDivisionLabel: noDivisionLabel(),
      }),

    /** Marks the possible duplicates as different people. Only stored on this device. */
    markPlayerIdentityAsReviewed(item: PlayerDirectoryItem): void {
      const found = getPlayerDuplicateRisks(item);
      if (found.length === 0) return;
      persistReviewedPlayerRiskPairs(reviewedKey(), [...reviewedPairs(), ...found.map(({ reviewKey }) => reviewKey)]);
      reviews.update((count) => count + 1);
      setMessage(texts().reviewed(item.displayName));
    },
  };
}
