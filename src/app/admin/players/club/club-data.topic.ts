import { computed, effect, inject, signal, untracked } from '@angular/core';

import { beforeWrite } from '../../../core/connection/patience';
import type { ClubInvite } from '../../../core/data/clubs/club-invite.record';
import type { ClubPeople } from '../../../core/data/clubs/club-person.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { allOf, isKnown, known, liveAnswer, LoadFailure } from '../../../core/data/live-records';
import {
  isCardInUse,
  type ClubPlayer,
  type ClubPlayerLeagueMembership,
} from '../../../core/data/people/club-player.record';
import { knownPeople } from '../../../core/data/people/known-people.rules';
import type { KnownProfile } from '../../../core/data/people/user-profile.record';
import type { FollowIds } from '../../../core/data/record-reader';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { emailKey } from '../../../core/names/text-keys';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { FirebaseAuthService } from '../../../core/session/firebase-auth.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { emailOf } from '../people/person.rules';
import { clubIdOfLeague, editorSeasonOf, type ClubLeagueEditorOption } from './club-leagues.rules';

interface ClubData {
  readonly cards: readonly ClubPlayer[];
  readonly invites: readonly ClubInvite[];
  /** The places in the current seasons of the club's leagues. */
  readonly places: readonly DivisionMember[];
  readonly leagueMemberships: readonly ClubPlayerLeagueMembership[];
}

/** The time that users need to notice that a row has moved. */
const rowsSettleMs = 600;

const sameIds = { equal: (a: readonly string[], b: readonly string[]) => a.join() === b.join() };

export type ClubDataTopic = ReturnType<typeof clubDataTopic>;

/** Live data of the people in the club of the selected league, or in the selected club if it has no league yet. */
export function clubDataTopic() {
  const read = inject(FirebaseReadService);
  const dataService = injectDataService();
  const auth = inject(FirebaseAuthService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const { currentUser } = inject(CurrentUserService);
  const { selectedLeague, availableLeagues } = inject(LeagueContextService);
  const { selectedClub } = inject(ClubContextService);

  const clubId = computed(() => clubIdOfLeague(selectedLeague()) || (selectedClub()?.id ?? ''));
  const clubLeagues = computed(() => availableLeagues().filter((league) => clubIdOfLeague(league) === clubId()));

  /** Incremented to restart failed queries. */
  const tries = signal(0);
  const follow = <T>(start: FollowIds<T>, ids: () => readonly string[] | undefined) =>
    liveAnswer<readonly T[]>(() => {
      tries();
      const wanted = ids();
      return wanted && ((...callbacks) => start(wanted, ...callbacks));
    });
  const ofClub = computed(() => (clubId() ? [clubId()] : undefined), {
    equal: (a, b) => a?.[0] === b?.[0],
  });

  const leagueIds = computed(() => clubLeagues().map(({ id }) => id), sameIds);
  /** Only the season of each league in which players have their places now: a club can have a hundred earlier ones. */
  const seasonIds = computed(
    () => leagueIds().flatMap((id) => editorSeasonOf(seasons.getSeasonsForLeague(id))?.id ?? []),
    sameIds,
  );
  effect(() => {
    tries();
    for (const id of leagueIds()) void untracked(() => seasons.refreshLeagueSeasons(id));
  });
  effect(() => {
    tries();
    for (const id of seasonIds()) void untracked(() => divisions.refreshSeasonDivisions(id));
  });
  const allSeasons = computed(() =>
    allOf<unknown>([...leagueIds().map(seasons.answerForLeague), ...seasonIds().map(divisions.answerForSeason)]),
  );
  /** The ids of their divisions and player pools. Undefined until these are loaded for all leagues. */
  const divisionIds = computed(
    () => {
      if (!isKnown(allSeasons())) return undefined;
      // Players without a division are in the player pool, which most leagues don't list as a division.
      const ofSeason = (id: string) => [
        buildPlayerPoolId(id),
        ...divisions.getDivisionsForSeason(id).map((one) => one.id),
      ];
      return [...new Set(seasonIds().flatMap(ofSeason))];
    },
    { equal: (a, b) => a?.join() === b?.join() },
  );

  /** Enough for the list of people: the league memberships say where they play now. */
  const people = {
    cards: follow(read.followClubPlayers, ofClub),
    invites: follow(read.followClubInvites, ofClub),
    leagueMemberships: follow(read.followClubPlayerLeagueMemberships, ofClub),
  };
  const havePeopleAnswered = computed(() => Object.values(people).every((answer) => answer() !== undefined));
  const answers = {
    ...people,
    // Later: on a phone, Firestore needs a second for all places of a large club.
    places: follow(read.followDivisionMembers, () => (havePeopleAnswered() ? divisionIds() : undefined)),
  };
  const accounts = liveAnswer<ClubPeople | undefined>(() => {
    tries();
    const [id] = ofClub() ?? [];
    return id === undefined ? undefined : read.followClubPeople(id);
  });
  const data = computed((): ClubData => {
    const { cards, invites, places, leagueMemberships } = answers;
    return {
      cards: known(cards()) ?? [],
      invites: known(invites()) ?? [],
      places: known(places()) ?? [],
      leagueMemberships: known(leagueMemberships()) ?? [],
    };
  });

  const cards = computed(() => data().cards.filter(isCardInUse));

  const all = computed(() => Object.values(answers).map((answer) => answer()));
  const status = computed((): 'loading' | 'ready' | 'failed' => {
    if (!clubId()) return 'ready';
    if (allSeasons() instanceof LoadFailure || all().some((answer) => answer instanceof LoadFailure)) return 'failed';
    return all().includes(undefined) ? 'loading' : 'ready';
  });
  const hasPlaces = computed(
    () => isKnown(answers.places()) || (status() === 'loading' && isKnown(people.leagueMemberships())),
  );
  const hasPeople = computed(
    () => status() === 'ready' || ((havePeopleAnswered() || status() === 'failed') && isKnown(people.cards())),
  );

  /** True just after rows have moved. Buttons are disabled then, because a tap may be meant for another row. */
  const areRowsMoving = signal(false);
  const rows = computed(() => (hasPeople() ? rowsOf(data()) : undefined));
  let shown: readonly unknown[] = [];
  effect((onCleanup) => {
    const [[clubBefore, rowsBefore], now] = [shown, [clubId(), rows()]];
    shown = now;
    if (clubBefore !== now[0] || rowsBefore === undefined || rowsBefore === now[1]) return;
    areRowsMoving.set(true);
    const timer = setTimeout(() => areRowsMoving.set(false), rowsSettleMs);
    onCleanup(() => clearTimeout(timer));
  });

  /**
   * The card to link to the user's account: the only one without an account that has the user's verified address.
   * Undefined if the user already has a card.
   */
  const ownCard = computed(() => {
    const user = currentUser() && auth.getCurrentFirebaseUser();
    const email = user?.emailVerified ? emailKey(user.email) : '';
    const own = cards().filter((card) => !card.userId && emailOf(card) === email);
    if (!user || !email || own.length !== 1 || cards().some(({ userId }) => userId === user.uid)) return undefined;
    return own[0];
  });
  const ownCardId = computed(() => (status() === 'ready' ? ownCard()?.id : undefined));
  effect(() => {
    if (ownCardId()) void untracked(linkOwnCard);
  });

  async function linkOwnCard(): Promise<void> {
    const [card, user] = [ownCard(), auth.getCurrentFirebaseUser()];
    if (!card || !user) return;
    try {
      const people = await dataService();
      await people.changeRecords(async (stored) => {
        const current = await stored.card(card.id);
        if (!current || current.userId || current.accountStatus === 'disabled') return;
        stored.changeCard(card, { userId: user.uid, accountStatus: 'active' });
      });
    } catch (error) {
      console.warn('Failed to link authenticated club player account:', error);
    }
  }

  /** The profiles of people with an account. The signed-in user comes first, with their current profile. */
  const profiles = computed((): readonly KnownProfile[] => {
    const user = currentUser();
    const others = profilesOf(known(accounts()), [...data().cards, ...data().places]);
    return user?.id ? [user, ...others.filter(({ id }) => id !== user.id)] : others;
  });

  return {
    clubId,
    clubLeagues,
    /** The cards of the people in the club. */
    cards,
    /** All cards, also those that were merged into others. */
    storedCards: computed(() => data().cards),
    invites: computed(() => data().invites),
    places: computed(() => data().places),
    leagueMemberships: computed(() => data().leagueMemberships),
    profiles,
    /** The known people of the club, to recognize them in a pasted list or a form. */
    people: computed(() => knownPeople({ cards: data().cards, accounts: profiles(), places: data().places })),
    leagueOptions: computed((): ClubLeagueEditorOption[] =>
      clubLeagues().map(({ id, name }) => {
        const season = editorSeasonOf(seasons.getSeasonsForLeague(id));
        return {
          leagueId: id,
          leagueName: name,
          seasonId: season?.id ?? '',
          rosterLocked: season?.rosterLockedAt !== undefined,
          divisions: season ? divisions.getDivisionsForSeason(season.id) : [],
          isKnown: status() === 'ready',
        };
      }),
    ),
    status,
    /**
     * Whether the list of people is complete, or as complete as it can be after a failure. Until `status` is "ready", only
     * people without a card can be missing.
     */
    hasPeople,
    /** Whether it is known where people play. Otherwise, all of them seem to be outside the leagues. */
    hasPlaces,
    areRowsMoving: areRowsMoving.asReadonly(),
    retry: (): void => tries.update((count) => count + 1),
    /** Reads the current cards from the server, before a decision that depends on them. */
    async readCards(): Promise<void> {
      await beforeWrite(read.getClubPlayersForClub(clubId()));
    },
  };
}

/** A key that changes when rows can move or change their height, as with a new invite. */
const rowsOf = ({ cards, invites, places }: ClubData): string =>
  [
    ...cards.map(({ id, displayName, accountStatus }) => `${id} ${displayName} ${accountStatus}`),
    ...invites.map(({ id }) => id).sort(),
    // People without a card have a row because of their place.
    ...places
      .flatMap(({ id, clubPlayerId, seasonPlaceholder }) => (clubPlayerId || seasonPlaceholder ? [] : id))
      .sort(),
  ].join('\n');

function profilesOf(
  accounts: ClubPeople | undefined,
  people: readonly (ClubPlayer | DivisionMember)[],
): KnownProfile[] {
  return [...new Set(accountsOf(people))].flatMap((id) => {
    const profile = accounts?.get(id);
    return profile ? { id, ...profile } : [];
  });
}

const accountsOf = (people: readonly (ClubPlayer | DivisionMember)[]): string[] =>
  people.flatMap(({ userId }) => (userId && !/^(local-player|season-sub)/.test(userId) ? userId : []));
